import { readDate } from '../../localization';
import type { RestService, RestServices } from '../requests/rest-service';
import type { ShellServices } from '../services';
import { copyDate } from './copy-date';
import { parseJson } from './stored-value';

const DATE = '_dateUpdated';
/** Suffix of the two keys that hold the date of the list's newest item. One key is in this device's storage. The other
 *  is in `user.dates`, where the server says when each list last changed. */
const LAST_ITEM = 'LastItem';
/** key suffix for changed items; stored separately, because writing the whole list is slow on an old phone */
const CHANGED = '_changed';
const MOST_CHANGED = 50;

interface ListItem {
  _id: string;
  dateCreated?: string;
  dateUpdated?: string;
}

/** Incremental cache for a long list. The whole list is requested only if the device has no copy of it, or if the
 *  service has reported a deletion. Otherwise, only the items are requested that have changed since the latest date of
 *  any item loaded so far. */
export class LastItemCache<Item extends ListItem = ListItem> {
  #reading?: Promise<Item[]>;

  constructor(
    private readonly services: Pick<ShellServices, 'storageService' | 'server' | 'serviceClock' | 'user'>,
    readonly key: string,
    readonly serviceName: keyof RestServices,
  ) {}

  /** Requests what has changed, and resolves with the whole list. Rejects if the server can't be reached.
   *  `getCachedItems` then returns the old list. */
  getItems(): Promise<Item[]> {
    this.#reading ??= this.#readItems().finally(() => {
      this.#reading = undefined;
    });
    return this.#reading;
  }

  async #readItems(): Promise<Item[]> {
    const items = this.#read();
    if (!items || !this.#isLoadCurrent()) return this.#loadAll();
    if (this.#isNewestCurrent()) return items;
    const newest = this.#date(DATE + LAST_ITEM);
    return newest ? this.#loadChanges(newest) : this.#loadAll();
  }

  getCachedItems(): Item[] {
    return this.#read() ?? [];
  }

  /** Text that is different after each load that has brought new or changed items, even if another window has loaded
   *  them. */
  get version(): string {
    return [DATE, DATE + LAST_ITEM].map((suffix) => this.services.storageService.getItem(this.key + suffix)).join();
  }

  isObjectValid(): boolean {
    return this.#isKept() && this.#isLoadCurrent() && this.#isNewestCurrent();
  }

  updateCacheItem(item: Item): void {
    // If the list isn't stored (the device may have had no room for it), the next read loads all items anyway.
    if (this.#isKept()) this.#change([item]);
  }

  deleteCacheItem(id: string): void {
    const items = this.getCachedItems();
    const left = items.filter(({ _id }) => !isSame(_id, id));
    // Stores the shorter list, but keeps the list's old date. The whole list is loaded again if the server reports a
    // deletion that is later than this date. With the present time as date, items that other devices have deleted
    // before now would stay in the list.
    if (left.length < items.length) this.#store(left);
  }

  async #loadChanges(newest: Date): Promise<Item[]> {
    const changed = await this.#service.getWhere({ dateUpdated: { $gt: newest } });
    // The list may have been removed meanwhile, because the storage was full.
    if (!this.#isKept()) return this.#loadAll();
    if (changed.length) {
      this.#storeDate(DATE + LAST_ITEM, newestOf(changed));
      this.#change(changed);
    }
    return withChanges(this.getCachedItems(), changed);
  }

  async #loadAll(): Promise<Item[]> {
    // Anything that changes on the server during the load is newer than this date, so the next read requests it.
    const start = copyDate(this.key, this.services);
    const items = await this.#service.getAll();
    this.#storeDate(DATE + LAST_ITEM, newestOf(items) ?? this.#serverDate(LAST_ITEM));
    this.#storeDate(DATE, start);
    return this.#store(items);
  }

  get #service(): RestService<Item> {
    return this.services.server[this.serviceName] as unknown as RestService<Item>;
  }

  #isLoadCurrent(): boolean {
    return isAtLeast(this.#date(DATE), this.#serverDate(''));
  }

  #isNewestCurrent(): boolean {
    const serverDate = this.#serverDate(LAST_ITEM);
    return !serverDate || isAtLeast(this.#date(DATE + LAST_ITEM), serverDate);
  }

  #read(): Item[] | undefined {
    const items = this.#readList('');
    return items && withChanges(items, this.#readList(CHANGED) ?? []);
  }

  #readList(suffix: string): Item[] | undefined {
    const items = parseJson<Item[]>(this.services.storageService.getItem(this.key + suffix) ?? '');
    return Array.isArray(items) ? items : undefined;
  }

  #isKept(): boolean {
    return Boolean(this.services.storageService.getItem(this.key)?.startsWith('['));
  }

  #store(items: Item[]): Item[] {
    const { storageService } = this.services;
    storageService.removeItem(this.key + CHANGED);
    storageService.setCopy(this.key, JSON.stringify(items));
    return items;
  }

  #change(items: Item[]): void {
    const { storageService } = this.services;
    const changed = withChanges(this.#readList(CHANGED) ?? [], items);
    if (changed.length > MOST_CHANGED) {
      this.#store(withChanges(this.getCachedItems(), items));
      return;
    }
    storageService.setCopy(this.key + CHANGED, JSON.stringify(changed));
    // If there was no room for `changed`, removes the whole list, because its old items would seem up to date.
    if (!storageService.getItem(this.key + CHANGED)) storageService.removeItem(this.key);
  }

  #date(suffix: string): Date | null {
    return readDate(this.services.storageService.getItem(this.key + suffix));
  }

  #storeDate(suffix: string, date: Date | null): void {
    const { storageService } = this.services;
    if (date) storageService.setItem(this.key + suffix, JSON.stringify(date));
    else storageService.removeItem(this.key + suffix);
  }

  #serverDate(suffix: string): Date | null {
    return readDate(this.services.user.dates[this.key + suffix]);
  }
}

const withChanges = <Item extends ListItem>(items: Item[], changed: Item[]): Item[] => {
  const ids = new Set(changed.map(({ _id }) => String(_id)));
  return [...items.filter(({ _id }) => !ids.has(String(_id))), ...changed];
};

const isAtLeast = (date: Date | null, other: Date | null): boolean => Boolean(date && other && date >= other);

/** Compares two ids, which can be numbers or strings. */
const isSame = (id: unknown, other: unknown): boolean => String(id) === String(other);

function newestOf(items: ListItem[]): Date | null {
  let newest: Date | null = null;
  for (const item of items) {
    const date = readDate(item.dateUpdated ?? item.dateCreated);
    if (date && (!newest || date > newest)) newest = date;
  }
  return newest;
}
