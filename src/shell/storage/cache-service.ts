import { config } from '../../config';
import { readDate, texts } from '../../localization';
import { listReply } from '../requests/list-reply';
import { isRefused, mayWorkLater, RequestError, unreadText } from '../requests/request-error';
import type { ShellServices } from '../services';
import { copyDate } from './copy-date';
import { LARGE_ITEM_MARK } from './storage-service';
import { parseJson } from './stored-value';

const DATE = '_dateUpdated';

/** Cache for the service's records. Never store drafts here: cached values are deleted when the storage is full. */
export class CacheService {
  /** Dates of cached copies, by collection, that are valid only until the page is closed. Until then, such a date
   *  replaces both dates that are compared: the stored date of the copy, and the date of the last change on the
   *  service. So the copy counts as up to date. */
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

  /** Returns the time of the last change that `collection` contains, even if the cache has a newer copy by now.
   *  `collection` must come from `getFromCache` or `getInitialData`. Returns null for any other object. */
  dateOfRead(collection: object): Date | null {
    return this.#readDates.get(collection) ?? null;
  }

  getSmallItem<Value>(key: string): Value | null {
    return parseJson<Value>(this.services.storageService.getItem(key) ?? '') ?? null;
  }

  /** `date`: time of the last change that `value` contains. */
  async addToCache(key: string, value: unknown, date = this.dateOf(key, value)): Promise<Date> {
    if (this.isLargeDbItem(key)) {
      this.updateVemoDate(key, date);
      // Stores the value first and its date second. Older values have no date of their own, and use the one from
      // `setCacheDate`. If the page were closed after only the date was stored, such a value would wrongly count as up
      // to date.
      await this.restoreToCache(key, value, date);
    } else void this.restoreToCache(key, value);
    this.setCacheDate(key, date);
    return date;
  }

  /** Stores a value that counts as up to date until the page is closed. */
  addToTempCache(key: string, value: unknown, date = this.dateOf(key)): Date {
    void this.restoreToCache(key, value);
    // If the last read from the service failed, `value` may lack records, and must not count as up to date.
    if (!this.isUnread(key)) this.#tempDates.set(key, date);
    return date;
  }

  /** Replaces a cached value. Leave out `date` if the value was changed only on this device: the old date then stays.
   *  With a new date, the value would count as up to date, and changes that other devices have made in the meantime
   *  would never be read. */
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

  /** Marks a cached copy as out of date. The copy is still shown if the service can't be reached. */
  outdate(key: string): void {
    this.#tempDates.delete(key);
    this.services.storageService.removeItem(key + DATE);
    // Pretends that the collection changed on the server one millisecond after its last known change. Lists that are
    // already on the page compare their own date with this one, so they now count as out of date and are read again.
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

  setCacheDate(key: string, date = this.dateOf(key)): void {
    // After a failed read, the cached value may be incomplete, and must not count as up to date.
    if (this.isUnread(key)) return;
    if (this.#tempDates.has(key)) {
      this.#tempDates.set(key, date);
      return;
    }
    this.services.storageService.setItem(key + DATE, JSON.stringify(date));
    this.updateVemoDate(key, date);
  }

  /** Sets the time of a collection's last known change. Cached copies with an older date count as out of date. */
  updateVemoDate(key: string, date: Date): void {
    const { user, activeProfileService } = this.services;
    // `user.dates` is only about the account holder's own records.
    if (activeProfileService.isMainProfileActive()) user.dates[key] = date.toISOString();
  }

  /** Returns the present time or the time of the newest known change, whichever is later. */
  dateOf(key: string, value?: unknown): Date {
    const latest = copyDate(key, this.services);
    // If the server's time isn't known, `now` returns `latest`. The device's clock isn't used instead, because it may
    // be fast, and old data would then seem up to date.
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

  /** Resolves with the cached copy or the result of `load`. If reading fails, resolves with an old copy or `fallback`.
   *  `load` must read records of the person shown. Otherwise the cache would mix up two people's records. */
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

  /** Resolves with the cached copy. If `fallback` is a list but the copy isn't, resolves with null, because another
   *  version of the application has stored the copy in another form. */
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
        // `start` takes its place until the page receives new user data.
        if (!user.dates[key]) this.updateVemoDate(key, start);
        await this.restoreToCache(key, value, start);
      }
      return value;
    } catch (error) {
      if (!(error instanceof RequestError)) reports.trackError(error);
      // Hides the cached copy from a reader of shared records, because the patient may have stopped sharing them.
      const isTakenBack = user.isShare && isRefused(error) && !mayWorkLater(error);
      this.#unread.set(name, isTakenBack ? texts.notShared : unreadText(error));
      const copy = isSameProfile() && !isTakenBack ? await this.#getLike(fallback, key, true) : null;
      return copy ?? fallback;
    }
  }
}
