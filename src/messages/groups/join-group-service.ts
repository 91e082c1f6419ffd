import { texts } from '../../localization';
import { isSignedOut, RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { parseJson } from '../../shell/storage/stored-value';

/** Lets the patient join a group with the code of an invitation. */
export class JoinGroupService {
  constructor(private readonly services: Pick<Services, 'loadingTool' | 'messageController' | 'requests'>) {}

  /** Joins the group and opens its conversation. Rejects with an error that can be shown to the patient. */
  async checkJoinGroup(code: string): Promise<void> {
    const { loadingTool, messageController } = this.services;
    const shareId = await loadingTool.guardSlowSave(this.#join(code), texts.waitJoinGroup);
    if (shareId) await messageController.openThreadView(shareId);
  }

  /** Resolves with the id of the group's conversation, after the conversation was loaded. */
  async #join(code: string): Promise<string | undefined> {
    const { messageController, requests } = this.services;
    const { shareId } = await requests
      .postJSON<{ shareId?: string }>('groupChat/joinGroup', { code })
      .catch((error) => {
        throw refusalOf(error);
      });
    if (shareId) await messageController.messageService.refreshThread(shareId);
    return shareId;
  }
}

/** Replaces the text of a request's error with the explanation in the service's reply, or with a general text. */
function refusalOf(error: unknown): unknown {
  if (isSignedOut(error) || !(error instanceof RequestError)) return error;
  const reply = parseJson<{ errorMessage?: string }>(error.replyText);
  return new RequestError(reply?.errorMessage || texts.joinGroupGeneralError, error.status);
}
