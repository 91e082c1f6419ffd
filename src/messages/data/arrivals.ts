import { personOf, type StoredShare } from '../../doctors';
import type { Services } from '../../shell/services';
import type { ThreadMessage } from '../model/thread-message';
import { isSentMessage } from '../rules/is-sent-message';
import type { NewMessageBody } from '../rules/new-message-body';
import type { MessageCache } from './message-cache';

/** State of the conversation before a message was sent. It helps to recognise the sent message among the others. */
interface Before {
  /** Messages before this time can't be the sent one. */
  since?: Date;
  /** Ids of the messages that were known before the sending. A new case starts a conversation of its own, so for a new
   *  case the set holds the ids of all conversations that existed before. The new conversation is one whose id is
   *  missing here. */
  ids: Set<string>;
}

interface Arrival {
  message: ThreadMessage;
  /** Record of the message's conversation. Undefined if the message was found, but its conversation can't be loaded. */
  thread?: StoredShare;
}

const MOST = 100;
/** Tolerance in milliseconds for clock skew between the service's computers. */
const INEXACT = 5000;

/** Finds out whether a sent message has arrived although there was no clear reply. */
export class Arrivals {
  /** Ids of the patient's messages that were already shown in the conversation. `find` skips them: if the patient sends
   *  the same text again after seeing such a message, they mean a second message. The old one then doesn't prove that
   *  the new one has arrived. */
  readonly #shown = new Set<string>();

  constructor(
    private readonly services: Pick<Services, 'server' | 'serviceClock' | 'shareService' | 'user'>,
    private readonly cache: MessageCache,
  ) {}

  markShown(messages: ThreadMessage[]): void {
    for (const { _id, isOutgoing } of messages) if (isOutgoing) this.#shown.add(_id);
  }

  /** Call this before sending a message, and keep the value that it resolves with. If the connection breaks before the
   *  service confirms the message, `find` needs this value to check whether the message has reached the service.
   *  `isRepeated`: true if the message may have been sent already before the page was reloaded. */
  async before({ shareId }: NewMessageBody, isRepeated = false): Promise<Before> {
    if (!shareId) return { ids: idsOf(await this.services.shareService.getKnownShares()) };
    // `find` only looks at messages that are newer than `since`. So it can't return an older message with the same text
    // that the patient sent from another device. If `isRepeated` is true, the message may have been sent long ago, so
    // the present time can't be the limit.
    const now = isRepeated ? 0 : this.services.serviceClock.now(new Date(0)).getTime() - INEXACT;
    const since = Math.max(now, this.cache.date(shareId)?.getTime() ?? 0);
    if (since > 0) return { since: new Date(since), ids: idsOf(this.cache.open(shareId) ?? []) };
    // Neither the service's clock nor the cache has given a time from which to search. So the date of the newest
    // message on the service is used.
    const newest = await this.#read({ shareId }, 1);
    return { since: newest[0] && new Date(newest[0].date), ids: idsOf(newest) };
  }

  /** Returns a copy of `#shown`, the ids of the patient's messages that were visible on the screen. Make this copy
   *  before you send a message, and give it to `find`, which skips these messages. Afterwards, `#shown` itself may
   *  contain the sent message, so `find` would skip that one too. */
  get shown(): ReadonlySet<string> {
    return new Set(this.#shown);
  }

  /** Resolves with the stored message and its conversation, or with undefined if `sent` hasn't arrived. */
  async find(
    sent: NewMessageBody,
    { ids, since }: Before,
    shown: ReadonlySet<string>,
    given: ReadonlySet<string>,
  ): Promise<Arrival | undefined> {
    const { server, shareService } = this.services;
    const { shareId } = sent;
    if (!shareId) return this.#findCase(sent, ids, given);
    // An older message can have the same text as the sent one, so messages that were known before are skipped. Two
    // voice messages never have the same recording, so for these, nothing has to be skipped.
    const known = new Set(sent.audio ? [] : [...ids, ...shown, ...given]);
    // Both requests run in parallel, because the caller waits only a few seconds.
    const [messages, thread] = await Promise.all([
      this.#read({ shareId, ...(since && { date: { $gt: since } }) }),
      server.share.getOne(shareId).catch(() => shareService.getShare(shareId)) as Promise<StoredShare | undefined>,
    ]);
    const message = messages.find((one) => isSentMessage(one, sent) && !known.has(one._id));
    return message && { message, thread };
  }

  /** Searches the patient's new conversations for the message `sent`. */
  async #findCase(sent: NewMessageBody, ids: Set<string>, given: ReadonlySet<string>): Promise<Arrival | undefined> {
    const { server } = this.services;
    const { specialty } = sent.caseData ?? {};
    const person = personOf(sent.caseData ?? {}, this.services);
    const isWanted = (thread: StoredShare) =>
      (thread.isVemoraRequest || thread.isCustomRequest) &&
      !ids.has(thread._id) &&
      // The specialty is compared, because the patient may send the same text to two specialties. A case that was
      // started by a link has no specialty.
      (!specialty || `${specialty}` === `${thread.requestData?.specialty}`) &&
      personOf(thread, this.services) === person;
    for (const thread of ((await server.share.getAll()) as StoredShare[]).filter(isWanted)) {
      const messages = await this.#read({ shareId: thread._id });
      const message = messages.find((one) => isSentMessage(one, sent) && !given.has(one._id));
      if (message) return { message, thread };
    }
  }

  /** Resolves with messages, the newest first. */
  #read(filter: Record<string, unknown>, limit = MOST): Promise<ThreadMessage[]> {
    return this.services.server.message.getWhere(filter, {
      paging: { skip: 0, limit },
      sort: { field: 'date', order: -1 },
    });
  }
}

const idsOf = (records: { _id: string }[]): Set<string> => new Set(records.map(({ _id }) => _id));
