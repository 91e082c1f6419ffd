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
  /** missing: the conversation is gone */
  item?: ThreadRecord;
  /** null: the conversation is new to the list */
  oldItem: ThreadRecord | null;
}

/** A conversation, a message, a doctor or anything else that belongs to a conversation. */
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

/** The messages of a call aren't. */
const isWritten = (message: ThreadMessage): boolean => !message.callRequestEnd && !isCallStart(message);

/** Several messages may have one time, and a page may end between them. */
const beside = (date: string, milliseconds: 1 | -1): Date => new Date(Date.parse(date) + milliseconds);

/** Owns the list of conversations and the messages that the device keeps of each. */
export class MessageDataService extends RawService<{ threadsChanged: ThreadsChange }> {
  /** messages of one request */
  readonly readingLimit = 100;
  /** nothing before the first read */
  threads?: ThreadRecord[];
  readonly cache: MessageCache;
  #list?: Promise<ThreadRecord[]>;
  /** Ids of messages that were read and not shown, by conversation. For the service they are seen. */
  readonly #unshown = new Map<string, Set<string>>();
  /** milliseconds of the newest message that was read and seen, by conversation */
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

  /** The next `getAllThreads` reads again. */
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

  /** Another device may have deleted it. */
  async hasThread(owner: OfThread): Promise<boolean> {
    if (!this.isDataValid()) this.invalidateThreads();
    return !this.getThreadKey(owner) || Boolean(await this.getThread(owner)) || Boolean(this.threadService.problem);
  }

  /** A doctor without a conversation gets an empty one. */
  async findOrOpenThread(owner: OfThread): Promise<ThreadRecord> {
    if (!this.getThreadKey(owner)) return this.threadService.prepareThread(owner.originalShare!);
    return (await this.getThread(owner)) ?? this.refreshThread(owner.shareId!);
  }

  async refreshThread(shareId: string): Promise<ThreadRecord> {
    return this.#put(await this.threadService.refreshThread(shareId));
  }

  /** A fresher record of a conversation. */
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

  /** Messages were read while the patient saw something else, such as a call. Of those that `thread` had before the read, older
   *  ones that only this device lacks were seen on another one. Answers whether anybody has written since. */
  keepUnread(thread: ThreadRecord, read: ThreadMessage[]): boolean {
    const key = this.getThreadKey(thread);
    const isNew = ({ date }: ThreadMessage) => Date.parse(date) > (this.#seen.get(key) ?? 0);
    const received = read.filter((message) => !message.isOutgoing && isNew(message)).reverse();
    const later = received.filter(({ date }) => Date.parse(date) > Number(thread.lastMessageDate));
    const unseen = received.slice(0, later.length + thread.unreadMessages).filter(isWritten);
    this.#unshown.set(key, new Set([...(this.#unshown.get(key) ?? []), ...unseen.map(({ _id }) => _id)]));
    if (read.length) this.threadService.updatedCachedThread(thread, { unreadMessages: 0 });
    // By now there may be a fresher record. Whoever has deleted the conversation doesn't get it back.
    const share = this.services.shareService.getShare(key);
    const isListed = this.threads?.some(({ threadKey }) => threadKey === key);
    if (share && isListed) this.#put(this.threadService.prepareThread(share));
    return later.some(isWritten);
  }

  /** The patient sees all that was read so far. `until`: its newest date; a message that was only sent from here may be later
   *  than one that nobody has read yet. */
  markSeen(thread: OfThread, until?: Date | string | null): void {
    const key = this.getThreadKey(thread);
    if (until) this.#seen.set(key, new Date(until).getTime());
    this.#unshown.delete(key);
  }

  /** The service counts none of them any more. */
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

  /** What the server has since the newest message that the caller has, oldest first; null: the caller has none. What the
   *  device keeps says nothing of that: another window writes there as well. */
  getNewThreadMessages(thread: OfThread, since = this.getCacheDate(thread)): Promise<ThreadMessage[]> {
    const key = this.getThreadKey(thread);
    return this.#reads.read(`${key} ${since?.getTime()}`, () => this.#readNew(key, since));
  }

  /** of the newest message that came from the server */
  getCacheDate(thread: OfThread): Date | null {
    return this.cache.date(this.getThreadKey(thread));
  }

  /** The page of messages before this one, which may be among them, oldest first; nothing after a failure, which the user has read. */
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

  /** Nothing is shown or kept before the server has accepted the message. */
  async addNewMessage(data: MessageData): Promise<ThreadMessage> {
    type Reply = { message: ThreadMessage; thread?: StoredShare };
    const { recordSender, requests } = this.services;
    const body = newMessageBody(data);
    const { caseData } = body;
    const { additionalData, childId, language, specialty, ...choices } = caseData ?? {};
    const take = ({ message, thread }: Reply): ThreadMessage => {
      this.addDbMessage(message);
      if (thread) this.addDbThread(thread);
      // Typed in a box, unlike a document or the answer of a payment. If it was shown before, the same there is the next text.
      if (data.form && !this.#arrivals.shown.has(message._id)) forgetSent(body.message, message.shareId, this.services);
      return message;
    };
    const { shown } = this.#arrivals;
    const message = await recordSender.send({
      // Whoever has left a case and comes back to it may choose another price.
      what: { ...body, caseData: { additionalData, childId, language, specialty } },
      form: data.form,
      isRepeated: data.isDraft,
      before: () => this.#arrivals.before(body, data.isDraft),
      send: async () => take(await requests.postJSON<Reply>('newMessage', body, { addPrivateKey: true })),
      find: async (before, given) => {
        const arrival = await this.#arrivals.find(body, before, shown, given);
        return arrival && take(arrival);
      },
      // Nobody is to pay for two cases, however late the next press comes, or the first one.
      ...(caseData && {
        lasts: Number.POSITIVE_INFINITY,
        fixed: [body.message, body.images?.map(({ _id }) => _id), language, additionalData],
        correct: (arrived: ThreadMessage) => this.#correctCase(arrived, choices),
      }),
    });
    if (caseData || isSentMessage(message, body)) return message;
    // An earlier text of the same box has arrived, and can't be corrected any more. Who has seen it there means another one.
    if (this.#arrivals.shown.has(message._id)) return this.addNewMessage(data);
    throw conflictError(format(texts.earlierArrived, message.message ?? ''));
  }

  /** The patient sees these messages. The same text again is another message then, even if the answer to the first was
   *  lost. */
  markShown(messages: ThreadMessage[]): void {
    this.#arrivals.markShown(messages);
  }

  addDbMessage(message: ThreadMessage): void {
    this.cache.change(this.getThreadKey(message), (messages) => [
      ...messages.filter(({ _id }) => _id !== message._id),
      plainCopy(message),
    ]);
  }

  /** The changed message, if the device keeps it. */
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

  /** What the doctors see, by when they answer and what that costs is what the patient has chosen last. Nothing when that needs a
   *  payment, and the case no longer waits for one. */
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

  /** After a long absence there is more than one page. */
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

  /** The service counts only what has come since the last read; its late answer also counts what was seen meanwhile. */
  #withUnshown(thread: ThreadRecord): ThreadRecord {
    const { lastMessageDate, originalShare, threadKey } = thread;
    const unshown = this.#unshown.get(threadKey)?.size ?? 0;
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
