import { config } from '../../config';
import { readDate, texts } from '../../localization';
import { listReply } from '../requests/list-reply';
import { isRefused, mayWorkLater, RequestError, unreadText } from '../requests/request-error';
import type { ShellServices } from '../services';
import { copyDate } from './copy-date';
import { LARGE_ITEM_MARK } from './storage-service';
import { parseJson } from './stored-value';

const DATE = '_dateUpdated';

/** Collections kept on the device until the server reports a newer change. This is how data stays fresh: the user data
 *  names the time of each collection's last change (`user.dates`), and is read at the start, when the application comes
 *  back to the front and when it regains its connection. The current section's `refresh` is then called and reads its
 *  lists again; only what has changed is requested. What to read them with:
 *  - records of the person shown: `PersonRecords`
 *  - any other collection with a date in `user.dates`: `getInitialData`, which never rejects
 *  - a long list of which mostly single items change (`…LastItem` in `user.dates`): a `LastItemCache`
 *  - what has no date there: a request each time, or `addToTempCache` to keep it for as long as the page lives
 *  Drafts and settings are no copies of the server's records: `storageService.own` and `stored` in `keys.ts`. */
export class CacheService {
  /** Dates that last as long as the page, in place of the stored one and of the server's. */
  readonly #tempDates = new Map<string, Date>();
  readonly #loads = new Map<string, Promise<unknown>>();
  readonly #readDates = new WeakMap<object, Date>();
  /** Collections whose latest read failed, each of its person, with what the user may read of it. What the device has of them is
   *  old or nothing at all. */
  readonly #unread = new Map<string, string>();

  constructor(
    private readonly services: Pick<
      ShellServices,
      'storageService' | 'activeProfileService' | 'reports' | 'serviceClock' | 'site' | 'user'
    >,
  ) {}

  /** Kept in the browser's database. */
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

  /** When the service had a collection that this page has read. The copy on the device may be newer by now: other windows
   *  read, too. */
  dateOfRead(collection: object): Date | null {
    return this.#readDates.get(collection) ?? null;
  }

  getSmallItem<Value>(key: string): Value | null {
    return parseJson<Value>(this.services.storageService.getItem(key) ?? '') ?? null;
  }

  /** Without a date it passes for a change of the user's own. What was read has the date of its read. */
  async addToCache(key: string, value: unknown, date = this.dateOf(key, value)): Promise<Date> {
    if (this.isLargeDbItem(key)) {
      this.updateVemoDate(key, date);
      // A page that closes earlier must not leave the old value with the new date.
      await this.restoreToCache(key, value, date);
    } else void this.restoreToCache(key, value);
    this.setCacheDate(key, date);
    return date;
  }

  /** The value stays valid for as long as the page lives. */
  addToTempCache(key: string, value: unknown, date = this.dateOf(key)): Date {
    void this.restoreToCache(key, value);
    if (!this.isUnread(key)) this.#tempDates.set(key, date);
    return date;
  }

  /** Stores a value and leaves its date. Whoever has held the value for a while gives the date of its read: another window may
   *  have stored a newer one, whose date would hide what this one lacks. */
  async restoreToCache(key: string, value: unknown, date?: Date | null): Promise<void> {
    const { storageService } = this.services;
    if (this.isLargeDbItem(key)) await storageService.setLargeItem(key, value, date ?? undefined);
    else storageService.setCopy(key, JSON.stringify(value));
    if (date) storageService.setItem(key + DATE, JSON.stringify(date));
  }

  /** Changes fields of a stored record, if there is a valid one. */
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

  /** The copy lacks a change and can't get it: somebody else may be shown by now. It is read anew, and stands in until then. */
  outdate(key: string): void {
    this.#tempDates.delete(key);
    this.services.storageService.removeItem(key + DATE);
    // Whoever holds the collection compares its date with this one.
    const next = copyDate(key, this.services).getTime() + 1;
    this.services.user.dates[key] = new Date(next).toISOString();
  }

  /** False as well when the server has named no date. */
  isObjectValidSafe(key: string, date = this.getCacheDate(key)): boolean {
    const serverDate = this.#tempDates.get(key) ?? readDate(this.services.user.dates[key]);
    return Boolean(date && serverDate && date.getTime() >= serverDate.getTime());
  }

  getCacheDate(key: string): Date | null {
    const { storageService } = this.services;
    const text = storageService.getItem(key);
    if (text === null) return null;
    if (this.isLargeDbItem(key) && text !== LARGE_ITEM_MARK) {
      // Stored before the collection moved to the database.
      this.invalidate(key);
      return null;
    }
    return this.#tempDates.get(key) ?? readDate(storageService.getItem(key + DATE));
  }

  /** The user's change to a collection that couldn't be read must not pass for the whole of it. */
  setCacheDate(key: string, date = this.dateOf(key)): void {
    if (this.isUnread(key)) return;
    if (this.#tempDates.has(key)) {
      this.#tempDates.set(key, date);
      return;
    }
    this.services.storageService.setItem(key + DATE, JSON.stringify(date));
    this.updateVemoDate(key, date);
  }

  /** The user's own change is also the latest one that the server knows of. */
  updateVemoDate(key: string, date: Date): void {
    const { user, activeProfileService } = this.services;
    if (activeProfileService.isMainProfileActive()) user.dates[key] = date.toISOString();
  }

  /** The newest date of the value's records, but never earlier than now. The first record without a date ends the search. */
  dateOf(key: string, value?: unknown): Date {
    const latest = copyDate(key, this.services);
    // The device's own clock may be fast, and would hide what the service has newer.
    let newest = this.services.serviceClock.now(latest);
    if (latest > newest) newest = latest;
    for (const record of Array.isArray(value) ? value : [value]) {
      const date = readDate(record?.dateUpdated);
      if (!date) break;
      if (date > newest) newest = date;
    }
    return newest;
  }

  /** The latest `getInitialData` had to answer without the server. */
  isUnread(key: string): boolean {
    return this.#unread.has(this.#nameOf(key));
  }

  /** Why; empty when it was read. */
  problemOf(key: string): string {
    return this.#unread.get(this.#nameOf(key)) ?? '';
  }

  /** Never rejects: an old copy, else `fallback`, stands in. `load` reads for the person shown now, whose copy it is. */
  async getInitialData<Value>(key: string, load: () => Promise<Value>, fallback: Value): Promise<Value> {
    const name = this.#nameOf(key);
    const cached = await this.#getLike(fallback, key);
    if (cached !== null) {
      // Another window may have read it.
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

  /** Another version of the application may have left something else where a list is expected. */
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
      // Another member of the family may be shown by now, or the user or the server has something newer.
      if (isSameProfile() && dates() === datesAtStart) {
        // What the service has never dated is good for as long as the page lives.
        if (!user.dates[key]) this.updateVemoDate(key, start);
        await this.restoreToCache(key, value, start);
      }
      return value;
    } catch (error) {
      if (!(error instanceof RequestError)) reports.trackError(error);
      // What a patient has taken back is no longer shown to whoever has opened their link.
      const isTakenBack = user.isShare && isRefused(error) && !mayWorkLater(error);
      this.#unread.set(name, isTakenBack ? texts.notShared : unreadText(error));
      const copy = isSameProfile() && !isTakenBack ? await this.#getLike(fallback, key, true) : null;
      return copy ?? fallback;
    }
  }
}
