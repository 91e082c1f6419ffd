import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { ThreadMessage } from '../model/thread-message';

interface Sent {
  shareId?: string;
  message: string;
  images?: unknown[];
  audio?: { _id: string };
}

/** Messages whose sending had no answer: the server may have stored them. Asked before the same message goes out again, so
 *  that the other side never reads it twice. */
export class UnansweredSends {
  /** newest message that was known when each was sent */
  readonly #sends = new Map<string, Date>();

  constructor(private readonly services: Pick<Services, 'server'>) {}

  note(sent: Sent, newest: Date | null, error: unknown): void {
    const hasAnswer = error instanceof RequestError && error.status !== 0;
    if (sent.shareId && !hasAnswer) this.#sends.set(JSON.stringify(sent), newest ?? new Date(0));
  }

  /** The message as the server has it, if it has arrived. */
  async find(sent: Sent): Promise<ThreadMessage | undefined> {
    const key = JSON.stringify(sent);
    const since = this.#sends.get(key);
    if (!since) return;
    const messages = await this.services.server.message.getWhere(
      { shareId: sent.shareId, date: { $gt: since } },
      { sort: { field: 'date', order: 1 } },
    );
    this.#sends.delete(key);
    return messages.find(
      ({ audio, images, isOutgoing, message }) =>
        isOutgoing &&
        (message ?? '') === sent.message &&
        (images?.length ?? 0) === (sent.images?.length ?? 0) &&
        audio?._id === sent.audio?._id,
    );
  }
}
