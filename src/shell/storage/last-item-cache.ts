import { untilAtRest } from '../helpers/idle';
import type { RestService, RestServices } from '../requests/rest-service';
import type { ShellServices } from '../services';
import { copyDate } from './copy-date';
import { readDate } from './stored-date';
import { parseJson } from './stored-value';

/** ends the names of dates on the device: that of the last complete load, and with `LAST_ITEM` that of the newest item */
const DATE = '_dateUpdated';
/** ends the name of the newest item's date, also among the server's dates */
const LAST_ITEM = 'LastItem';

interface ListItem {
  _id: string;
  dateCreated?: string;
  dateUpdated?: string;
}

/** A long list on the device that loads only what has changed since its newest item. */
export class LastItemCache<Item extends ListItem = ListItem> {
  #reading?: Promise<Item[]>;
  /** Changed items that the device's copy lacks, by their ids. */
  readonly #unwritten = new Map<string, Item>();
  #writing?: Promise<void>;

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

  isObjectValid(): boolean {
    // To read the whole list for that takes an old phone too long.
    const isThere = () => this.services.storageService.getItem(this.key)?.startsWith('[');
    return Boolean(this.#isLoadCurrent() && this.#isNewestCurrent() && isThere());
  }

  /** The list is written once for several items, when the page has time. A page that closes before finds them newer on the
   *  server. */
  updateCacheItem(item: Item): void {
    this.#unwritten.set(String(item._id), item);
    this.#writing ??= untilAtRest().then(() => {
      this.#writing = undefined;
      const items = this.#unwritten.size && this.#read();
      // A full device couldn't keep the list: one item must not pass for all of it.
      if (items) this.#store(items);
    });
  }

  /** The date of the complete load stays: another device may have deleted something in between. */
  deleteCacheItem(id: string): void {
    const items = this.getCachedItems();
    const left = items.filter(({ _id }) => !isSame(_id, id));
    if (left.length < items.length) this.#store(left);
  }

  async #loadChanges(newest: Date): Promise<Item[]> {
    const changed = await this.#service.getWhere({ dateUpdated: { $gt: newest } });
    const items = this.getCachedItems();
    if (!changed.length) return items;
    const kept = items.filter(({ _id }) => !changed.some((item) => isSame(item._id, _id)));
    this.#storeDate(DATE + LAST_ITEM, newestOf(changed));
    return this.#store([...kept, ...changed]);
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
    const items = parseJson<Item[]>(this.services.storageService.getItem(this.key) ?? '');
    if (!Array.isArray(items)) return undefined;
    for (const item of this.#unwritten.values()) {
      const index = items.findIndex(({ _id }) => isSame(_id, item._id));
      if (index < 0) items.push(item);
      else items[index] = item;
    }
    return items;
  }

  #store(items: Item[]): Item[] {
    this.#unwritten.clear();
    this.services.storageService.setCopy(this.key, JSON.stringify(items));
    return items;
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
