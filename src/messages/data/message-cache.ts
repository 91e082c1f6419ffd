import type { Services } from '../../shell/services';
import type { ThreadMessage } from '../model/thread-message';

const PREFIX = 'messages-';
/** the server's ids */
const ID_LENGTH = 24;
const BEFORE_ALL = new Date(0);

/** The newest messages of each conversation, on the device. The date of a conversation's copy is that of the newest
 *  message that came from the server: reading goes on from there. */
export class MessageCache {
  readonly limit = 100;

  constructor(private readonly services: Pick<Services, 'cacheService' | 'storageService'>) {}

  /** null: the device has nothing of the conversation */
  date(key: string): Date | null {
    return this.services.cacheService.getCacheDate(PREFIX + key);
  }

  /** What a conversation shows before any request. */
  open(key: string): ThreadMessage[] | undefined {
    const messages = this.#read(key);
    if (!messages || messages.length <= this.limit) return messages;
    const newest = messages.slice(-this.limit);
    this.#write(key, newest, this.date(key) ?? BEFORE_ALL);
    return newest;
  }

  /** Takes messages that came from the server, oldest first: all after `since`, or without it the newest that there are.
   *  Another window may have been here before, and have more. */
  merge(key: string, messages: ThreadMessage[], since?: Date): void {
    if (!messages.length) return;
    const newest = new Date(messages.at(-1)!.date);
    if (!since) {
      this.#write(key, messages, newest);
      return;
    }
    const date = this.date(key);
    // What came before is gone, and a copy that began here would hide it.
    if (!date) return;
    const ids = new Set(messages.map(({ _id }) => _id));
    const kept = (this.#read(key) ?? []).filter(({ _id }) => !ids.has(_id));
    this.#write(key, [...kept, ...messages], newest > date ? newest : date);
  }

  /** A change made here says nothing of what else the server has: the date stays. */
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

  /** A full device keeps nothing, and the next read begins with the newest messages. The answer to a message may come later
   *  than what was written after it. */
  #write(key: string, messages: ThreadMessage[], date: Date): void {
    const { cacheService } = this.services;
    const inOrder = [...messages].sort((one, other) => Date.parse(one.date) - Date.parse(other.date));
    void cacheService.restoreToCache(PREFIX + key, inOrder);
    cacheService.setCacheDate(PREFIX + key, date);
  }
}
