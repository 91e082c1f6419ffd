import { texts } from '../../localization';
import { isSignedOut, RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { parseJson } from '../../shell/storage/stored-value';

/** Lets the patient into a group by the code of an invitation. */
export class JoinGroupService {
  constructor(private readonly services: Pick<Services, 'loadingTool' | 'messageController' | 'requests'>) {}

  /** Rejects with what the patient may read. */
  async checkJoinGroup(code: string): Promise<void> {
    const { loadingTool, messageController } = this.services;
    const shareId = await loadingTool.guardSlowSave(this.#join(code), texts.waitJoinGroup);
    if (shareId) await messageController.openThreadView(shareId);
  }

  /** Answers the group's conversation, read anew. */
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

/** The service may say why. A failure without an answer says nothing that could be read. */
function refusalOf(error: unknown): unknown {
  if (isSignedOut(error) || !(error instanceof RequestError)) return error;
  const reply = parseJson<{ errorMessage?: string }>(error.replyText);
  return new RequestError(reply?.errorMessage || texts.joinGroupGeneralError, error.status);
}
