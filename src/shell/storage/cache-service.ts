import { config } from '../../config';
import { readDate, texts } from '../../localization';
import { listReply } from '../requests/list-reply';
import { isRefused, mayWorkLater, RequestError, unreadText } from '../requests/request-error';
import type { ShellServices } from '../services';
import { copyDate } from './copy-date';
import { LARGE_ITEM_MARK } from './storage-service';
import { parseJson } from './stored-value';

const DATE = '_dateUpdated';

/** Cache for collections of the service's records. `user.dates` has the time of each collection's last change. These
 *  times are read at the start, when the application returns to the foreground, and after a lost connection. Then
 *  `refresh` of the open section reads its lists again, and only changed ones are requested. Which cache to use:
 *  - records of the person shown: `PersonRecords`
 *  - other collections with a date in `user.dates`: `getInitialData`, which never rejects
 *  - long lists in which mostly single items change (`…LastItem` in `user.dates`): `LastItemCache`
 *  - data without a date: a request each time, or `addToTempCache`, which lasts until the page is closed
 *  Don't use a cache for drafts and settings. Store them with `storageService.own` or with `stored` in `keys.ts`. */
export class CacheService {
  /** Dates of collections whose cached copy stays valid until the page is closed. For these collections, the stored
   *  date and the service's date are ignored. */
  readonly #tempDates = new Map<string, Date>();
  readonly #loads = new Map<string, Promise<unknown>>();
  readonly #readDates = new WeakMap<object, Date>();
  /** Texts that tell the user why the last read of a collection has failed, by person and collection. The cached copy
   *  of such a collection is old or missing. */
  readonly #unread = new Map<string, string>();

  constructor(
    private readonly services: Pick<
      ShellServices,
      'storageService' | 'activeProfileService' | 'reports' | 'serviceClock' | 'site' | 'user'
    >,
  ) {}

  /** Returns whether a collection is cached in the browser's database. */
  isLargeDbItem(key: string): boolean {
    return config.clientConfig.featureSettings.largeDbItems.includes(key);
  }

  async getFromCache<Value>(key: string, ignoreValidity = false): Promise<Value | null> {
    const storedDate = this.getCacheDate(key);
    if (!ignoreValidity && !this.isObjectValidSafe(key, storedDate)) return null;
    const { date = storedDate, value } = this.isLargeDbItem(key)
      ? ((await this.services.storageService.getDatedItem(key)) ?? { value: null })
      : { value: this.getSmallItem(key) };
    if (!ignoreValidity && !this.isObjectValidSafe(key, date)) return null;
    this.#rememberRead(value, date);
    return value as Value | null;
  }

  /** Returns the date that `collection` had when this page read it. The cached copy may have a later date, because
   *  other windows read and store the collection as well. */
  dateOfRead(collection: object): Date | null {
    return this.#readDates.get(collection) ?? null;
  }

  getSmallItem<Value>(key: string): Value | null {
    return parseJson<Value>(this.services.storageService.getItem(key) ?? '') ?? null;
  }

  /** Stores a value and its date. Omit `date` if the user has just changed the value. If the value comes from the
   *  service, call `copyDate` before the read, and pass its result. */
  async addToCache(key: string, value: unknown, date = this.dateOf(key, value)): Promise<Date> {
    if (this.isLargeDbItem(key)) {
      this.updateVemoDate(key, date);
      // The value must be stored before `setCacheDate` stores its date. Otherwise, if the page were closed between the
      // two, the old value would have the new date.
      await this.restoreToCache(key, value, date);
    } else void this.restoreToCache(key, value);
    this.setCacheDate(key, date);
    return date;
  }

  /** Stores a value that counts as up to date until the page is closed. If the last read of the collection has failed,
   *  the value may be incomplete, so it counts as out of date. */
  addToTempCache(key: string, value: unknown, date = this.dateOf(key)): Date {
    void this.restoreToCache(key, value);
    if (!this.isUnread(key)) this.#tempDates.set(key, date);
    return date;
  }

  /** Stores a value, and its date if `date` is given. Pass `date` if the value was read a while ago: another window may
   *  since have stored a newer value with a later date. Without `date`, that later date would stay, and this older
   *  value would count as up to date. */
  async restoreToCache(key: string, value: unknown, date?: Date | null): Promise<void> {
    const { storageService } = this.services;
    if (this.isLargeDbItem(key)) await storageService.setLargeItem(key, value, date ?? undefined);
    else storageService.setCopy(key, JSON.stringify(value));
    if (date) storageService.setItem(key + DATE, JSON.stringify(date));
  }

  /** Changes fields of a cached record, if the cache has a valid one. */
  async updateCache(key: string, fields: object, date?: Date): Promise<Date | undefined> {
    const value = await this.getFromCache<object>(key);
    return value ? this.addToCache(key, Object.assign(value, fields), date) : undefined;
  }

  invalidate(key: string): void {
    const { storageService } = this.services;
    storageService.removeItem(key + DATE);
    if (this.isLargeDbItem(key)) void storageService.removeLargeItem(key);
    else storageService.removeItem(key);
  }

  /** Marks a cached copy as out of date. Used for a change that can't be written into the copy, for example because
   *  another person is shown. The old copy is used until the collection has been read again. */
  outdate(key: string): void {
    this.#tempDates.delete(key);
    this.services.storageService.removeItem(key + DATE);
    // Makes the date in `user.dates` later than the dates of the lists on the page. The page then reads the collection
    // again.
    const next = copyDate(key, this.services).getTime() + 1;
    this.services.user.dates[key] = new Date(next).toISOString();
  }

  /** Returns whether a cached value is up to date. If the collection's last change has no known date, the value counts
   *  as out of date. */
  isObjectValidSafe(key: string, date = this.getCacheDate(key)): boolean {
    const serverDate = this.#tempDates.get(key) ?? readDate(this.services.user.dates[key]);
    return Boolean(date && serverDate && date.getTime() >= serverDate.getTime());
  }

  getCacheDate(key: string): Date | null {
    const { storageService } = this.services;
    const text = storageService.getItem(key);
    if (text === null) return null;
    if (this.isLargeDbItem(key) && text !== LARGE_ITEM_MARK) {
      // An earlier version of the application kept this collection in the browser's storage instead of the database.
      // That old copy is removed.
      this.invalidate(key);
      return null;
    }
    return this.#tempDates.get(key) ?? readDate(storageService.getItem(key + DATE));
  }

  /** Sets the date of a cached value. Does nothing if the collection couldn't be read. The cached value may then
   *  contain only the user's own change, so it must not count as the whole collection. */
  setCacheDate(key: string, date = this.dateOf(key)): void {
    if (this.isUnread(key)) return;
    if (this.#tempDates.has(key)) {
      this.#tempDates.set(key, date);
      return;
    }
    this.services.storageService.setItem(key + DATE, JSON.stringify(date));
    this.updateVemoDate(key, date);
  }

  /** Makes `date` the time of the collection's last change, as if the service had reported it. A cached copy with this
   *  date then counts as up to date. Does nothing while another family member is shown, because these dates are only
   *  about the user's own records. */
  updateVemoDate(key: string, date: Date): void {
    const { user, activeProfileService } = this.services;
    if (activeProfileService.isMainProfileActive()) user.dates[key] = date.toISOString();
  }

  /** Returns the date for a value that the user has just changed. This is the present time, unless the service has
   *  already reported a later date for the collection or for one of its records. */
  dateOf(key: string, value?: unknown): Date {
    const latest = copyDate(key, this.services);
    // Uses the service's time. If the device's clock is ahead, its time would make the cached copy look newer than
    // later changes on the service, so these would not be read.
    let newest = this.services.serviceClock.now(latest);
    if (latest > newest) newest = latest;
    for (const record of Array.isArray(value) ? value : [value]) {
      const date = readDate(record?.dateUpdated);
      if (!date) break;
      if (date > newest) newest = date;
    }
    return newest;
  }

  /** Returns whether the last `getInitialData` couldn't read the collection. */
  isUnread(key: string): boolean {
    return this.#unread.has(this.#nameOf(key));
  }

  /** Returns why the collection couldn't be read, or an empty string. */
  problemOf(key: string): string {
    return this.#unread.get(this.#nameOf(key)) ?? '';
  }

  /** Resolves with a valid cached copy, or reads the collection with `load`. Never rejects: if reading fails, resolves
   *  with an old copy or with `fallback`. `load` has to read the records of the person shown, because they are cached
   *  for that person. */
  async getInitialData<Value>(key: string, load: () => Promise<Value>, fallback: Value): Promise<Value> {
    const name = this.#nameOf(key);
    const cached = await this.#getLike(fallback, key);
    if (cached !== null) {
      // There is a valid copy now, so an earlier failed read no longer matters. Another window may have stored this
      // copy.
      this.#unread.delete(name);
      return cached;
    }
    if (!this.services.site.isOnLine()) {
      this.#unread.set(name, unreadText());
      return (await this.#getLike(fallback, key, true)) ?? fallback;
    }
    const running = this.#loads.get(name) as Promise<Value> | undefined;
    if (running) return running;
    const started = this.#load(key, load, fallback, name).finally(() => this.#loads.delete(name));
    this.#loads.set(name, started);
    return started;
  }

  #nameOf(key: string): string {
    return `${this.services.activeProfileService.getId()} ${key}`;
  }

  #rememberRead(value: unknown, date: Date | null): void {
    if (date && typeof value === 'object' && value) this.#readDates.set(value, date);
  }

  /** Resolves with the cached copy, or with null if a list is expected and something else is stored. Another version of
   *  the application may have stored that other value. */
  async #getLike<Value>(fallback: Value, key: string, ignoreValidity?: boolean): Promise<Value | null> {
    const copy = await this.getFromCache<Value>(key, ignoreValidity);
    return Array.isArray(fallback) && !Array.isArray(copy) ? null : copy;
  }

  async #load<Value>(key: string, load: () => Promise<Value>, fallback: Value, name: string) {
    const { reports, user } = this.services;
    const start = copyDate(key, this.services);
    const isSameProfile = () => this.#nameOf(key) === name;
    const dates = () => `${user.dates[key]} ${this.getCacheDate(key)?.getTime()}`;
    const datesAtStart = dates();
    try {
      const answer = await load();
      const value = Array.isArray(fallback) ? (listReply(answer) as Value) : answer;
      this.#rememberRead(value, start);
      this.#unread.delete(name);
      // Stores the value only if the same person is still shown, and if the collection hasn't changed during the read.
      if (isSameProfile() && dates() === datesAtStart) {
        // A cached copy is valid only if `user.dates` has a date for its collection. If the service hasn't sent one,
        // `start` takes its place until the page is closed.
        if (!user.dates[key]) this.updateVemoDate(key, start);
        await this.restoreToCache(key, value, start);
      }
      return value;
    } catch (error) {
      if (!(error instanceof RequestError)) reports.trackError(error);
      // If the patient has stopped sharing these records, readers of the link don't see the cached copy any more.
      const isTakenBack = user.isShare && isRefused(error) && !mayWorkLater(error);
      this.#unread.set(name, isTakenBack ? texts.notShared : unreadText(error));
      const copy = isSameProfile() && !isTakenBack ? await this.#getLike(fallback, key, true) : null;
      return copy ?? fallback;
    }
  }
}
