import { texts } from '../../localization';
import { isSignedOut, RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';

type Needs = Pick<Services, 'loadingTool' | 'messageController' | 'requests'>;

/** Connects the patient with a doctor who has given them a code. */
export class CodeConnectService {
  constructor(private readonly services: Needs) {}

  /** Connects the patient and opens the conversation. Rejects with an error that can be shown to the patient. */
  async checkCodeConnect(code: string): Promise<void> {
    const { loadingTool, messageController } = this.services;
    const shareId = await loadingTool.guardSlowSave(this.#connect(code), texts.waitCodeConnect);
    if (shareId) await messageController.openThreadView(shareId);
  }

  async #connect(code: string): Promise<string | undefined> {
    const { messageController, requests } = this.services;
    try {
      const { shareId } = await requests.postJSON<{ shareId?: string }>('codeConnectDoctor', { code });
      if (shareId) await messageController.messageService.refreshThread(shareId);
      return shareId;
    } catch (error) {
      if (isSignedOut(error) || !(error instanceof RequestError)) throw error;
      throw new RequestError(texts.codeConnectGeneralError, error.status);
    }
  }
}
