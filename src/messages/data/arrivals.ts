import { personOf, type StoredShare } from '../../doctors';
import type { Services } from '../../shell/services';
import type { ThreadMessage } from '../model/thread-message';
import { isSentMessage } from '../rules/is-sent-message';
import type { NewMessageBody } from '../rules/new-message-body';
import type { MessageCache } from './message-cache';

/** What was there before a message was sent. */
interface Before {
  /** Nothing older can be the message. */
  since?: Date;
  /** of messages, or of conversations for a message that begins one */
  ids: Set<string>;
}

interface Arrival {
  message: ThreadMessage;
  /** Nothing when it can't be read: the message has arrived all the same. */
  thread?: StoredShare;
}

const MOST = 100;
/** The service's clocks needn't agree to the second. */
const INEXACT = 5000;

/** Finds what was sent and had no clear answer. The patient may well say "Yes" twice: only a message that is new since then
 *  can be the one. */
export class Arrivals {
  /** messages that the patient has seen on the screen: the same again is meant as a second one */
  readonly #shown = new Set<string>();

  constructor(
    private readonly services: Pick<Services, 'server' | 'serviceClock' | 'shareService' | 'user'>,
    private readonly cache: MessageCache,
  ) {}

  markShown(messages: ThreadMessage[]): void {
    for (const { _id, isOutgoing } of messages) if (isOutgoing) this.#shown.add(_id);
  }

  /** `isRepeated`: it may have been sent at any time since the device's copy was made. */
  async before({ shareId }: NewMessageBody, isRepeated = false): Promise<Before> {
    if (!shareId) return { ids: idsOf(await this.services.shareService.getKnownShares()) };
    // Another device may have said the same since the last read.
    const now = isRepeated ? 0 : this.services.serviceClock.now(new Date(0)).getTime() - INEXACT;
    const since = Math.max(now, this.cache.date(shareId)?.getTime() ?? 0);
    // A copy that began with a message from here says nothing of those before.
    if (since > 0) return { since: new Date(since), ids: idsOf(this.cache.open(shareId) ?? []) };
    const newest = await this.#read({ shareId }, 1);
    return { since: newest[0] && new Date(newest[0].date), ids: idsOf(newest) };
  }

  /** For a search that lasts: what is shown meanwhile may well be the message. */
  get shown(): ReadonlySet<string> {
    return new Set(this.#shown);
  }

  /** `given`: see `RecordSender` */
  async find(
    sent: NewMessageBody,
    { ids, since }: Before,
    shown: ReadonlySet<string>,
    given: ReadonlySet<string>,
  ): Promise<Arrival | undefined> {
    const { server, shareService } = this.services;
    const { shareId } = sent;
    if (!shareId) return this.#findCase(sent, ids, given);
    // A recording is sent only once.
    const known = new Set(sent.audio ? [] : [...ids, ...shown, ...given]);
    // On a slow line one after the other would take longer than the sender waits.
    const [messages, thread] = await Promise.all([
      this.#read({ shareId, ...(since && { date: { $gt: since } }) }),
      server.share.getOne(shareId).catch(() => shareService.getShare(shareId)) as Promise<StoredShare | undefined>,
    ]);
    const message = messages.find((one) => isSentMessage(one, sent) && !known.has(one._id));
    return message && { message, thread };
  }

  /** A case is a conversation that begins with its message. */
  async #findCase(sent: NewMessageBody, ids: Set<string>, given: ReadonlySet<string>): Promise<Arrival | undefined> {
    const { server } = this.services;
    const { specialty } = sent.caseData ?? {};
    const person = personOf(sent.caseData ?? {}, this.services);
    const isWanted = (thread: StoredShare) =>
      (thread.isVemoraRequest || thread.isCustomRequest) &&
      !ids.has(thread._id) &&
      // Who asks two kinds of doctors may say the same to both. A case of a link names none.
      (!specialty || `${specialty}` === `${thread.requestData?.specialty}`) &&
      personOf(thread, this.services) === person;
    for (const thread of ((await server.share.getAll()) as StoredShare[]).filter(isWanted)) {
      const messages = await this.#read({ shareId: thread._id });
      const message = messages.find((one) => isSentMessage(one, sent) && !given.has(one._id));
      if (message) return { message, thread };
    }
  }

  /** newest first */
  #read(filter: Record<string, unknown>, limit = MOST): Promise<ThreadMessage[]> {
    return this.services.server.message.getWhere(filter, {
      paging: { skip: 0, limit },
      sort: { field: 'date', order: -1 },
    });
  }
}

const idsOf = (records: { _id: string }[]): Set<string> => new Set(records.map(({ _id }) => _id));
