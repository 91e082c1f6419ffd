import { readDate } from '../../localization';
import type { RestService, RestServices } from '../requests/rest-service';
import type { ShellServices } from '../services';
import { copyDate } from './copy-date';
import { parseJson } from './stored-value';

/** ends the names of dates on the device: that of the last complete load, and with `LAST_ITEM` that of the newest item */
const DATE = '_dateUpdated';
/** ends the name of the newest item's date, also among the server's dates */
const LAST_ITEM = 'LastItem';
/** ends the name of the items that have changed since the whole list was written: to write all for one takes an old phone long
 *  enough to be noticed */
const CHANGED = '_changed';
const MOST_CHANGED = 50;

interface ListItem {
  _id: string;
  dateCreated?: string;
  dateUpdated?: string;
}

/** A long list on the device that loads only what has changed since its newest item. */
export class LastItemCache<Item extends ListItem = ListItem> {
  #reading?: Promise<Item[]>;

  constructor(
    private readonly services: Pick<ShellServices, 'storageService' | 'server' | 'serviceClock' | 'user'>,
    readonly key: string,
    readonly serviceName: keyof RestServices,
  ) {}

  /** Rejects when the server can't be reached; `getCachedItems` stands in then. */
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

  /** Another one after each load that brought something, also by another window. */
  get version(): string {
    return [DATE, DATE + LAST_ITEM].map((suffix) => this.services.storageService.getItem(this.key + suffix)).join();
  }

  isObjectValid(): boolean {
    return this.#isKept() && this.#isLoadCurrent() && this.#isNewestCurrent();
  }

  updateCacheItem(item: Item): void {
    // A full device couldn't keep the list: one item must not pass for all of it.
    if (this.#isKept()) this.#change([item]);
  }

  /** The date of the complete load stays: another device may have deleted something in between. */
  deleteCacheItem(id: string): void {
    const items = this.getCachedItems();
    const left = items.filter(({ _id }) => !isSame(_id, id));
    if (left.length < items.length) this.#store(left);
  }

  async #loadChanges(newest: Date): Promise<Item[]> {
    const changed = await this.#service.getWhere({ dateUpdated: { $gt: newest } });
    // Meanwhile the device may have needed the room.
    if (!this.#isKept()) return this.#loadAll();
    if (changed.length) {
      this.#storeDate(DATE + LAST_ITEM, newestOf(changed));
      this.#change(changed);
    }
    return withChanges(this.getCachedItems(), changed);
  }

  async #loadAll(): Promise<Item[]> {
    // What changes on the server during the load is newer than this.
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
    // Without them the list would pass for a newer one.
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

/** Changed items stand at the end. */
const withChanges = <Item extends ListItem>(items: Item[], changed: Item[]): Item[] => {
  const ids = new Set(changed.map(({ _id }) => String(_id)));
  return [...items.filter(({ _id }) => !ids.has(String(_id))), ...changed];
};

const isAtLeast = (date: Date | null, other: Date | null): boolean => Boolean(date && other && date >= other);

/** Ids can be numbers or texts. */
const isSame = (id: unknown, other: unknown): boolean => String(id) === String(other);

function newestOf(items: ListItem[]): Date | null {
  let newest: Date | null = null;
  for (const item of items) {
    const date = readDate(item.dateUpdated ?? item.dateCreated);
    if (date && (!newest || date > newest)) newest = date;
  }
  return newest;
}
