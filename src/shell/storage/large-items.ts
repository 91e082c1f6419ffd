import { type IDBPDatabase, openDB } from 'idb';
import { reportLoss } from './device-storage';

const ITEMS = 'items';
/** Lists of at least this length inside a value are stored separately. Writing them with every change would block an
 *  old phone. */
const LONG = 500;

/** Value as it is stored in the database. `text` is its JSON text, in which a name stands for each long list. The long
 *  lists are stored separately. */
interface StoredItem {
  text: string;
  /** names under which the long lists are stored */
  lists: string[];
  date?: Date;
}

export interface LargeItem {
  value: unknown;
  /** Time of the last change in `value`. Both are stored together as one item. If the date were stored separately,
   *  another window could overwrite it, and it would no longer match the value. */
  date?: Date;
}

type Lists = Map<string, readonly unknown[]>;

/** separates the name of an item from the name of a long list in it */
const LIST = '\n';
const LAST = '\uffff';

/** Puts the long lists back into the value. A reviver function of `JSON.parse` would take ten times as long, because it
 *  is called for every text and number, too. */
function withLists(value: unknown, lists: Lists): unknown {
  if (!lists.size || typeof value !== 'object' || !value) return value;
  const { longList } = value as { longList?: string };
  if (longList !== undefined && lists.has(longList)) return lists.get(longList);
  const holder = value as Record<string, unknown>;
  for (const field in holder) if (typeof holder[field] === 'object') holder[field] = withLists(holder[field], lists);
  return value;
}

/** Stores large values in the browser's database. If you change a long list, make a new array for it. Changes in the
 *  same array aren't saved, because a list that is still the same array as at the last reading or writing isn't written
 *  again. */
export class LargeItems {
  #database?: Promise<IDBPDatabase>;
  /** for each item, its long lists that this page has read or written, by their names */
  readonly #known = new Map<string, Lists>();

  async getItem(key: string): Promise<LargeItem | null> {
    try {
      const { store } = (await this.#open()).transaction(ITEMS);
      const stored: StoredItem | undefined = await store.get(key);
      // An earlier version of the application stored the value in another form. Such a value counts as missing.
      if (!stored?.lists) return null;
      const lists: Lists = new Map();
      for (const name of stored.lists)
        lists.set(name, this.#known.get(key)?.get(name) ?? JSON.parse(await store.get(name)));
      this.#known.set(key, lists);
      return { value: withLists(JSON.parse(stored.text), lists), date: stored.date };
    } catch {
      return null;
    }
  }

  /** Resolves with whether the value was stored. */
  async setItem(key: string, { date, value }: LargeItem): Promise<boolean> {
    try {
      const names = new Map([...(this.#known.get(key) ?? [])].map(([name, list]) => [list, name]));
      const lists: Lists = new Map();
      const text = JSON.stringify(value, (field, entry) => {
        if (!field || !Array.isArray(entry) || entry.length < LONG) return entry;
        const longList = names.get(entry) ?? key + LIST + crypto.randomUUID();
        lists.set(longList, entry);
        return { longList };
      });
      const { done, store } = (await this.#open()).transaction(ITEMS, 'readwrite');
      const write = async () => {
        const old = new Set(await store.getAllKeys(IDBKeyRange.bound(key + LIST, key + LIST + LAST)));
        for (const [name, list] of lists) if (!old.delete(name)) await store.put(JSON.stringify(list), name);
        for (const name of old) await store.delete(name);
        await store.put({ text, lists: [...lists.keys()], date } satisfies StoredItem, key);
      };
      await Promise.all([write(), done]);
      this.#known.set(key, lists);
      return true;
    } catch (error) {
      reportLoss(error);
      return false;
    }
  }

  async removeItem(key: string): Promise<void> {
    await this.#remove(IDBKeyRange.bound(key, key + LIST + LAST));
  }

  async removeAll(prefix: string): Promise<void> {
    await this.#remove(IDBKeyRange.bound(prefix, prefix + LAST));
  }

  async #remove(keys: IDBKeyRange): Promise<void> {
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
