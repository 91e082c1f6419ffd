import { texts } from '../../localization';
import type { Services } from '../../shell/services';

type Needs = Pick<Services, 'dialogs' | 'loadingTool' | 'messageController' | 'requests'>;

/** Connects the patient with a doctor by a code that the doctor has given them. */
export class CodeConnectService {
  constructor(private readonly services: Needs) {}

  async checkCodeConnect(code: string): Promise<void> {
    const { dialogs, loadingTool, messageController } = this.services;
    const connecting = loadingTool.guardSlowSave(this.#connect(code), texts.waitCodeConnect);
    const shareId = await connecting.catch(() => {
      void dialogs.showMessage(texts.codeConnectGeneralError);
    });
    if (shareId) await messageController.openThreadView(shareId).catch((error) => void dialogs.showMessage(error));
  }

  async #connect(code: string): Promise<string | undefined> {
    const { messageController, requests } = this.services;
    const { shareId } = await requests.postJSON<{ shareId?: string }>('codeConnectDoctor', { code });
    if (shareId) await messageController.messageService.refreshThread(shareId);
    return shareId;
  }
}
