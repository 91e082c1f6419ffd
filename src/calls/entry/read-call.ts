import type { StoredShare } from '../../doctors';
import type { ThreadMessage } from '../../messages';
import type { PushPayload } from '../../shell/notifications/payloads';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';

interface Reply {
  dbThread: StoredShare;
  originalMessage: ThreadMessage;
}

/** Number of attempts to read the message. With a single attempt, one lost request could make the user miss the
 *  doctor's call. */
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
