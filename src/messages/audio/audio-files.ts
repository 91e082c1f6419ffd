import { markRaw } from 'vue';
import { texts } from '../../localization';
import type { RequestError } from '../../shell/requests/request-error';
import { operationPath } from '../../shell/requests/rest-path';
import { sendForm } from '../../shell/requests/send-form';
import type { Services } from '../../shell/services';
import type { VoiceMessage } from '../model/thread-message';

/** Time-out in milliseconds since the last progress of an upload. The whole upload can take longer on a slow
 *  connection. */
const PATIENCE = 40_000;

/** Stores voice messages on the service, and returns their addresses. */
export class AudioFiles {
  constructor(private readonly services: Pick<Services, 'dialogs' | 'loadingTool' | 'reports' | 'requests' | 'user'>) {
    markRaw(this);
  }

  /** Uploads a recording. Rejects if that fails, after an error message was shown to the user. */
  async save(recording: Blob, seconds: number): Promise<VoiceMessage> {
    const { dialogs, loadingTool, reports } = this.services;
    const form = new FormData();
    form.append('data', recording, 'voice.mp3');
    form.append('duration', String(seconds));
    let stored: VoiceMessage | undefined;
    try {
      stored = await loadingTool.guardSlowSave(this.#send(form), texts.sending);
    } catch (error) {
      reports.trackError(`${(error as RequestError).status} - audio upload error`);
      void dialogs.showMessage(error);
      throw error;
    }
    if (stored) return stored;
    void dialogs.showMessage(texts.serverErrorMessage);
    throw new Error('The service stored no voice message');
  }

  /** Returns the address for an audio player. The address contains the user's private key, because players can't send
   *  headers. Never log or report this address. */
  addressOf({ _id, images }: VoiceMessage): string {
    const { requests, user } = this.services;
    const [file] = images;
    const parts = [user.id, _id, file?._id, user.getUserPrivateKey() || '_', file?.name];
    return requests.apiUrl(operationPath('audioFile', ...parts));
  }

  async #send(form: FormData): Promise<VoiceMessage | undefined> {
    const { loadingTool, user } = this.services;
    await user.recognized();
    const showProgress = (part: number) => {
      loadingTool.savingProgress = part;
    };
    return sendForm(this.services, 'saveAudio', form, { onProgress: showProgress, patience: PATIENCE });
  }
}
