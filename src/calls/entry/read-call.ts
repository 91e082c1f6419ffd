import type { StoredShare } from '../../doctors';
import type { ThreadMessage } from '../../messages';
import type { PushPayload } from '../../shell/notifications/payloads';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';

interface Reply {
  dbThread: StoredShare;
  originalMessage: ThreadMessage;
}

/** Number of attempts, so that the user doesn't miss the doctor because of one lost request. */
const TRIES = 3;

/** Resolves with the current version of a message about a call. Unlike reading the
 *  conversation, this marks no message as read. */
export async function readCall(
  { messageId, shareId }: Pick<PushPayload, 'messageId' | 'shareId'>,
  { requests }: Pick<Services, 'requests'>,
): Promise<Reply> {
  const path = [shareId, messageId].map((part) => encodeURIComponent(part ?? '')).join('/');
  for (let tries = 1; ; tries++)
    try {
      return await requests.getJSON(`getVideoCallMessage/${path}`);
    } catch (error) {
      const isLost = error instanceof RequestError && error.status === 0;
      if (!isLost || tries === TRIES) throw error;
    }
}
