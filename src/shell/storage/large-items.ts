import { type IDBPDatabase, openDB } from 'idb';
import { reportLoss } from './device-storage';

const ITEMS = 'items';

/** Values that are too large for the browser's storage, in its database. */
export class LargeItems {
  #database?: Promise<IDBPDatabase>;

  async getItem(key: string): Promise<unknown> {
    try {
      return (await (await this.#open()).get(ITEMS, key)) ?? null;
    } catch {
      return null;
    }
  }

  /** Answers whether the value is kept. */
  async setItem(key: string, value: unknown): Promise<boolean> {
    try {
      // Observable records can't be stored as they are.
      const plain = JSON.parse(JSON.stringify(value));
      await (await this.#open()).put(ITEMS, plain, key);
      return true;
    } catch (error) {
      reportLoss(error);
      return false;
    }
  }

  async removeItem(key: string): Promise<void> {
    await this.#remove(key);
  }

  async removeAll(prefix: string): Promise<void> {
    await this.#remove(IDBKeyRange.bound(prefix, `${prefix}\uffff`));
  }

  async #remove(keys: string | IDBKeyRange): Promise<void> {
    try {
      await (await this.#open()).delete(ITEMS, keys);
    } catch (error) {
      reportLoss(error);
    }
  }

  #open(): Promise<IDBPDatabase> {
    this.#database ??= openDB('vemora', 1, { upgrade: (database) => void database.createObjectStore(ITEMS) });
    return this.#database;
  }
}
