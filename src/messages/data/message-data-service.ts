import { isCallStart } from '../../calls';
import type { Share, StoredShare } from '../../doctors';
import { format, texts } from '../../localization';
import { conflictError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { plainCopy, RawService } from '../../toolkit';
import { forgetSent } from '../conversation/message-draft-store';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import { isSentMessage } from '../rules/is-sent-message';
import { type CaseData, type MessageData, newMessageBody } from '../rules/new-message-body';
import { Arrivals } from './arrivals';
import { FollowedReads } from './followed-reads';
import { MessageCache } from './message-cache';
import type { ShareThreadService } from './share-thread-service';

export interface ThreadsChange {
  /** New record of the conversation. Missing if the conversation was deleted. */
  item?: ThreadRecord;
  /** Previous record of the conversation, or null if the conversation is new in the list. */
  oldItem: ThreadRecord | null;
}

/** Any object that contains the id of a conversation: a message, a doctor's record or the conversation itself. */
export interface OfThread {
  shareId?: string | null;
  originalShare?: Share;
}

type Needs = Pick<
  Services,
  | 'cacheService'
  | 'casePayments'
  | 'dialogs'
  | 'recordSender'
  | 'requests'
  | 'server'
  | 'serviceClock'
  | 'shareService'
  | 'storageService'
  | 'user'
>;

/** Returns false for the messages that mark the beginning and the end of a call. */
const isWritten = (message: ThreadMessage): boolean => !message.callRequestEnd && !isCallStart(message);

/** Shifts the date, so that the next request also returns other messages with exactly this date. */
const beside = (date: string, milliseconds: 1 | -1): Date => new Date(Date.parse(date) + milliseconds);

/** Manages the list of conversations and the cached messages of each. */
export class MessageDataService extends RawService<{ threadsChanged: ThreadsChange }> {
  /** Maximum number of messages in one reply of the service. */
  readonly readingLimit = 100;
  /** Undefined until the list is loaded. */
  threads?: ThreadRecord[];
  readonly cache: MessageCache;
  #list?: Promise<ThreadRecord[]>;
  /** Ids of messages that were loaded but not shown to the user, by conversation. The service counts them as seen. */
  readonly #unshown = new Map<string, Set<string>>();
  /** Time of the newest message that the user has seen, in milliseconds and by conversation. */
  readonly #seen = new Map<string, number>();
  readonly #arrivals: Arrivals;
  readonly #reads = new FollowedReads<ThreadMessage[]>();

  constructor(
    readonly threadService: ShareThreadService,
    private readonly services: Needs,
  ) {
    super();
    this.cache = new MessageCache(services);
    this.#arrivals = new Arrivals(services, this.cache);
  }

  async getAllThreads(): Promise<ThreadRecord[]> {
    if (this.threads) return this.threads;
    this.#list ??= this.#readThreads().finally(() => {
      this.#list = undefined;
    });
    return this.#list;
  }

  isDataValid(): boolean {
    return Boolean(this.threads) && this.threadService.areThreadsValid();
  }

  getUnreadCount(): number {
    return this.threadService.getUnreadMessagesCount(this.threads ?? []);
  }

  /** Makes the next call of `getAllThreads` load the list again. */
  invalidateThreads(): void {
    this.threads = undefined;
  }

  getThreadKey(owner?: OfThread): string {
    return this.threadService.getKey(owner);
  }

  isEmptyThread({ shareId }: OfThread): boolean {
    return !shareId;
  }

  async getThread(owner: OfThread): Promise<ThreadRecord | undefined> {
    const key = this.getThreadKey(owner);
    return (await this.getAllThreads()).find(({ threadKey }) => threadKey === key);
  }

  /** Resolves with false if this conversation isn't in the list any more, for example because it was deleted on another
   *  device. Resolves with true if the list can't be loaded, or if there is no conversation with the doctor yet. */
  async hasThread(owner: OfThread): Promise<boolean> {
    if (!this.isDataValid()) this.invalidateThreads();
    return !this.getThreadKey(owner) || Boolean(await this.getThread(owner)) || Boolean(this.threadService.problem);
  }

  /** Resolves with the conversation, or with an empty one if there is no conversation with the doctor yet. */
  async findOrOpenThread(owner: OfThread): Promise<ThreadRecord> {
    if (!this.getThreadKey(owner)) return this.threadService.prepareThread(owner.originalShare!);
    return (await this.getThread(owner)) ?? this.refreshThread(owner.shareId!);
  }

  async refreshThread(shareId: string): Promise<ThreadRecord> {
    return this.#put(await this.threadService.refreshThread(shareId));
  }

  /** Replaces a conversation with its newer record. */
  takeThread(thread: ThreadRecord): void {
    this.#put(thread);
  }

  addDbThread(share: StoredShare): ThreadRecord {
    return this.#put(this.threadService.addDbThread(share));
  }

  async removeThread(thread: { _id?: string }): Promise<void> {
    await this.threadService.removeThread(thread);
    const oldItem = this.threads?.find(({ _id }) => _id === thread._id);
    if (!oldItem) return;
    this.threads = this.threads!.filter((one) => one !== oldItem);
    this.cache.remove(oldItem.threadKey);
    this.trigger('threadsChanged', { oldItem });
  }

  /** The service counts messages as seen as soon as they are loaded. This function therefore remembers which of the
   *  loaded messages the user hasn't seen yet. Returns whether the other side has written since `thread` was loaded. */
  keepUnread(thread: ThreadRecord, read: ThreadMessage[]): boolean {
    const key = this.getThreadKey(thread);
    const isNew = ({ date }: ThreadMessage) => Date.parse(date) > (this.#seen.get(key) ?? 0);
    const received = read.filter((message) => !message.isOutgoing && isNew(message)).reverse();
    const later = received.filter(({ date }) => Date.parse(date) > Number(thread.lastMessageDate));
    const unseen = received.slice(0, later.length + thread.unreadMessages).filter(isWritten);
    this.#unshown.set(key, new Set([...(this.#unshown.get(key) ?? []), ...unseen.map(({ _id }) => _id)]));
    if (read.length) this.threadService.updatedCachedThread(thread, { unreadMessages: 0 });
    // Uses the cached share, because `thread` may be outdated.
    const share = this.services.shareService.getShare(key);
    // Checks the list, because `#put` would restore a conversation that the user has just deleted.
    const isListed = this.threads?.some(({ threadKey }) => threadKey === key);
    if (share && isListed) this.#put(this.threadService.prepareThread(share));
    return later.some(isWritten);
  }

  /** Call this when the user sees the conversation. If `until` is given, the function remembers that the user has seen
   *  all messages up to this date. Don't pass the date of a message that the user has just sent, because older messages
   *  may still be unread. */
  markSeen(thread: OfThread, until?: Date | string | null): void {
    const key = this.getThreadKey(thread);
    if (until) this.#seen.set(key, new Date(until).getTime());
    // Messages that were loaded while the user couldn't see the conversation no longer count as unread.
    this.#unshown.delete(key);
  }

  /** Sets the number of unread messages to 0, because the service has marked them as read. */
  updateThreadRead(thread: ThreadRecord): void {
    if (!thread.unreadMessages) return;
    const oldItem = { ...thread };
    thread.unreadMessages = 0;
    this.threadService.updatedCachedThread(thread, { unreadMessages: 0 });
    this.trigger('threadsChanged', { item: thread, oldItem });
  }

  getCachedThreadMessages(thread: OfThread): ThreadMessage[] | undefined {
    return this.cache.open(this.getThreadKey(thread));
  }

  /** Resolves with the messages that are newer than `since`, by default newer than the newest cached message. An open
   *  conversation must pass the date of the newest message that it shows: another window may have cached newer messages
   *  already, and the default would leave them out. */
  getNewThreadMessages(thread: OfThread, since = this.getCacheDate(thread)): Promise<ThreadMessage[]> {
    const key = this.getThreadKey(thread);
    return this.#reads.read(`${key} ${since?.getTime()}`, () => this.#readNew(key, since));
  }

  /** Returns the date of the newest message that came from the service. */
  getCacheDate(thread: OfThread): Date | null {
    return this.cache.date(this.getThreadKey(thread));
  }

  /** Resolves with one page of older messages. The given message may be among them. */
  async readOldMessages({
    date,
    shareId,
  }: Pick<ThreadMessage, 'date' | 'shareId'>): Promise<ThreadMessage[] | undefined> {
    try {
      return (await this.#read({ shareId, date: { $lt: beside(date, 1) } }, -1)).reverse();
    } catch (error) {
      void this.services.dialogs.showMessage(error);
    }
  }

  /** Sends a message. It is shown and cached only after the service has accepted it. */
  async addNewMessage(data: MessageData): Promise<ThreadMessage> {
    type Reply = { message: ThreadMessage; thread?: StoredShare };
    const { recordSender, requests } = this.services;
    const body = newMessageBody(data);
    const { caseData } = body;
    const { additionalData, childId, language, specialty, ...choices } = caseData ?? {};
    const take = ({ message, thread }: Reply): ThreadMessage => {
      this.addDbMessage(message);
      if (thread) this.addDbThread(thread);
      // Deletes the draft, because it was sent. But the message may have been shown before this reply, because it also
      // arrives with the other new messages of the conversation. The draft was deleted at that time, and if the patient
      // has typed the same text again since, this new draft is kept.
      if (data.form && !this.#arrivals.shown.has(message._id)) forgetSent(body.message, message.shareId, this.services);
      return message;
    };
    const { shown } = this.#arrivals;
    const message = await recordSender.send({
      // The sender uses `what` to recognise that the patient sends the same case again. `what` doesn't contain
      // `choices`, because the price is among them: if the patient tried again at another price, the case would look
      // like a new one and would be created twice.
      what: { ...body, caseData: { additionalData, childId, language, specialty } },
      form: data.form,
      isRepeated: data.isDraft,
      before: () => this.#arrivals.before(body, data.isDraft),
      send: async () => take(await requests.postJSON<Reply>('newMessage', body, { addPrivateKey: true })),
      find: async (before, given) => {
        const arrival = await this.#arrivals.find(body, before, shown, given);
        return arrival && take(arrival);
      },
      ...(caseData && {
        // Treats a retry as the same case even hours later, because the patient would have to pay for a second case.
        lasts: Number.POSITIVE_INFINITY,
        fixed: [body.message, body.images?.map(({ _id }) => _id), language, additionalData],
        correct: (arrived: ThreadMessage) => this.#correctCase(arrived, choices),
      }),
    });
    if (caseData || isSentMessage(message, body)) return message;
    // An earlier attempt to send the message seemed to fail, but the message arrived. The patient has then changed the
    // text and sent it again, so `message` has the earlier text. If the patient has already seen that message in the
    // conversation, the new text is sent as a second message.
    if (this.#arrivals.shown.has(message._id)) return this.addNewMessage(data);
    throw conflictError(format(texts.earlierArrived, message.message ?? ''));
  }

  /** Remembers which messages the patient has already seen in the conversation. */
  markShown(messages: ThreadMessage[]): void {
    // If the reply to a sent message gets lost, the patient may send the same text again. If the service has stored the
    // message, the text isn't sent a second time then. But if the patient has already seen the stored message, they
    // mean a new message with the same text, so it is sent.
    this.#arrivals.markShown(messages);
  }

  addDbMessage(message: ThreadMessage): void {
    this.cache.change(this.getThreadKey(message), (messages) => [
      ...messages.filter(({ _id }) => _id !== message._id),
      plainCopy(message),
    ]);
  }

  /** Changes a message in the cache. Returns the changed message, or undefined if it isn't cached. */
  updateCachedMessage({ _id, shareId }: ThreadMessage, update: Partial<ThreadMessage>): ThreadMessage | undefined {
    let changed: ThreadMessage | undefined;
    this.cache.change(this.getThreadKey({ shareId }), (messages) =>
      messages.map((message) => {
        if (message._id !== _id) return message;
        changed = { ...message, ...plainCopy(update) };
        return changed;
      }),
    );
    return changed;
  }

  invalidateMessagesCache(owner: OfThread): void {
    this.cache.remove(this.getThreadKey(owner));
  }

  /** Updates a case that has already arrived. Resolves with undefined if a change of the payment comes too late. */
  async #correctCase(message: ThreadMessage, choices: CaseData): Promise<ThreadMessage | undefined> {
    const { casePayments, shareService } = this.services;
    const { dataVisibilityType, endDate = null, profileVisible, startDate = null, ...payment } = choices;
    const shared = { dataVisibilityType, endDate, profileVisible, startDate };
    const share = await shareService.updateShare(message.shareId, shared);
    const isChosen = share.waitPaymentCase && (await casePayments.choose(share, payment));
    const isOther = payment.isPaymentOrder || Boolean(payment.urgent) !== Boolean(share.requestUrgent);
    return isChosen || !isOther ? message : undefined;
  }

  async #readThreads(): Promise<ThreadRecord[]> {
    this.threads = (await this.threadService.readThreads()).map((thread) => this.#withUnshown(thread));
    if (!this.threadService.problem) this.cache.keepOnly(this.threads.map(({ threadKey }) => threadKey));
    return this.threads;
  }

  /** Loads new messages. After a long absence, there may be several pages. */
  async #readNew(key: string, newest: Date | null): Promise<ThreadMessage[]> {
    const kept = this.cache.date(key);
    let since = newest && kept && kept < newest ? kept : newest;
    if (!since) {
      const messages = (await this.#read({ shareId: key }, -1)).reverse();
      this.cache.merge(key, messages);
      return messages;
    }
    const all = new Map<string, ThreadMessage>();
    for (;;) {
      const page = await this.#read({ shareId: key, date: { $gt: since } }, 1);
      this.cache.merge(key, page, since);
      const known = all.size;
      for (const message of page) all.set(message._id, message);
      if (page.length < this.readingLimit || all.size === known) return [...all.values()];
      since = beside(page.at(-1)!.date, -1);
    }
  }

  #read(filter: object, order: 1 | -1): Promise<ThreadMessage[]> {
    return this.services.server.message.getWhere(filter as Record<string, unknown>, {
      paging: { skip: 0, limit: this.readingLimit },
      sort: { field: 'date', order },
    });
  }

  /** Counts loaded messages as unread until the user sees them, because the service already counts them as read. */
  #withUnshown(thread: ThreadRecord): ThreadRecord {
    const { lastMessageDate, originalShare, threadKey } = thread;
    const unshown = this.#unshown.get(threadKey)?.size ?? 0;
    // The service counted the unread messages when it sent this record. If the user has seen the record's last message
    // by now, that number is out of date and isn't used. Only messages newer than the record can be unread then, and
    // `unshown` is the number of those that were loaded but not shown yet.
    if (lastMessageDate && lastMessageDate.getTime() <= (this.#seen.get(threadKey) ?? 0))
      thread.unreadMessages = unshown;
    else if (unshown) thread.unreadMessages = (originalShare.associatedDoctor?.unreadMessages ?? 0) + unshown;
    return thread;
  }

  #put(item: ThreadRecord): ThreadRecord {
    this.#withUnshown(item);
    if (!this.threads) return item;
    const oldItem = this.threads.find(({ threadKey }) => threadKey === item.threadKey) ?? null;
    if (!oldItem && !this.threadService.isListed(item)) return item;
    this.threads = oldItem ? this.threads.map((one) => (one === oldItem ? item : one)) : [...this.threads, item];
    this.trigger('threadsChanged', { item, oldItem });
    return item;
  }
}
