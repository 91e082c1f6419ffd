import type { Services } from '../../shell/services';
import type { ThreadMessage } from '../model/thread-message';

const PREFIX = 'messages-';
/** Length of the ids that the service creates. */
const ID_LENGTH = 24;
const BEFORE_ALL = new Date(0);

/** Cache with the newest messages of each conversation. */
export class MessageCache {
  readonly limit = 100;

  constructor(private readonly services: Pick<Services, 'cacheService' | 'storageService'>) {}

  /** Returns the date of the newest message that was loaded from the service. Returns `BEFORE_ALL` if the cache only
   *  has messages that were sent from this device, and null if the conversation has no cache. */
  date(key: string): Date | null {
    return this.services.cacheService.getCacheDate(PREFIX + key);
  }

  /** Returns the messages that a conversation shows before any request. If there are more than `limit`, the oldest ones
   *  are removed from the cache. */
  open(key: string): ThreadMessage[] | undefined {
    const messages = this.#read(key);
    if (!messages || messages.length <= this.limit) return messages;
    const newest = messages.slice(-this.limit);
    this.#write(key, newest, this.date(key) ?? BEFORE_ALL);
    return newest;
  }

  /** Adds messages to the cache. `messages`: all messages after `since`, sorted from oldest to newest. Without `since`,
   *  they replace the cached messages. If the caller left one out, the patient would never see it: the next request asks
   *  the service only for messages that are newer than the newest one here. */
  merge(key: string, messages: ThreadMessage[], since?: Date): void {
    if (!messages.length) return;
    const newest = new Date(messages.at(-1)!.date);
    if (!since) {
      this.#write(key, messages, newest);
      return;
    }
    const date = this.date(key);
    // Adds nothing to a deleted cache, because the conversation would then open without its older messages.
    if (!date) return;
    const ids = new Set(messages.map(({ _id }) => _id));
    const kept = (this.#read(key) ?? []).filter(({ _id }) => !ids.has(_id));
    this.#write(key, [...kept, ...messages], newest > date ? newest : date);
  }

  /** Changes cached messages, but keeps the date of the cache. The next request loads only messages that are newer than
   *  this date. With the present time as the date, messages that have arrived since the last request would never be
   *  loaded. */
  change(key: string, change: (messages: ThreadMessage[]) => ThreadMessage[]): void {
    this.#write(key, change(this.#read(key) ?? []), this.date(key) ?? BEFORE_ALL);
  }

  remove(key: string): void {
    this.services.cacheService.invalidate(PREFIX + key);
  }

  keepOnly(keys: string[]): void {
    const kept = new Set(keys);
    for (const name of this.services.storageService.getAllKeys()) {
      const key = name.slice(PREFIX.length);
      if (name.startsWith(PREFIX) && key.length === ID_LENGTH && !kept.has(key)) this.remove(key);
    }
  }

  #read(key: string): ThreadMessage[] | undefined {
    const messages = this.services.cacheService.getSmallItem<ThreadMessage[]>(PREFIX + key);
    return Array.isArray(messages) ? messages : undefined;
  }

  #write(key: string, messages: ThreadMessage[], date: Date): void {
    const { cacheService } = this.services;
    // A sent message is added only after the service's reply. Newer messages may already be in the cache then.
    const inOrder = [...messages].sort((one, other) => Date.parse(one.date) - Date.parse(other.date));
    void cacheService.restoreToCache(PREFIX + key, inOrder);
    cacheService.setCacheDate(PREFIX + key, date);
  }
}
