import type { ShellServices } from '../services';
import { isOwnVisit } from '../user/own-visit';
import { DeviceStorage } from './device-storage';
import { type OwnedKey, ownedKeys } from './keys';
import { type LargeItem, LargeItems } from './large-items';
import { OwnedItems } from './owned-items';
import { StoredValue } from './stored-value';

/** Beginnings of keys whose values belong to the account. These values can be used whichever family member is shown. */
const OF_ACCOUNT = ['shares', 'messages', 'askDoctorHelpShown'];

/** Stored values of the signed-in user. Most of them are about the user's own records. So while another family member
 *  is shown, they can't be read or written. Otherwise, the records of the two people would be mixed up. */
export class StorageService {
  readonly #items = new DeviceStorage(() => this.services.page.storage);
  readonly #largeItems = new LargeItems();
  readonly #ownedItems = new OwnedItems(this.#items, () => this.#userId);

  constructor(private readonly services: Pick<ShellServices, 'page' | 'user' | 'activeProfileService'>) {}

  getItem(key: string): string | null {
    return this.isCacheEnabledForKey(key) ? this.#items.getItem(this.formatStorageKey(key)) : null;
  }

  setItem(key: string, value: string): void {
    if (this.isCacheEnabledForKey(key)) this.#items.setItem(this.formatStorageKey(key), value);
  }

  /** Stores a cached copy of server records. It may be removed when the storage is full. */
  setCopy(key: string, value: string): void {
    if (this.isCacheEnabledForKey(key)) this.#items.setCopy(this.formatStorageKey(key), value);
  }

  removeItem(key: string): void {
    this.#items.removeItem(this.formatStorageKey(key));
  }

  async getLargeItem(key: string): Promise<unknown> {
    return (await this.getDatedItem(key))?.value ?? null;
  }

  /** Resolves with a value from the browser's database and the date that was stored with it, or with null. */
  async getDatedItem(key: string): Promise<LargeItem | null> {
    return this.#isLargeItemKept(key) ? this.#largeItems.getItem(this.formatStorageKey(key)) : null;
  }

  /** Stores a value in the browser's database, and a mark in the browser's storage. The mark shows whether there is a
   *  value, without a wait for the database. */
  async setLargeItem(key: string, value: unknown, date?: Date): Promise<void> {
    if (!this.#isLargeItemKept(key)) return;
    const name = this.formatStorageKey(key);
    this.#items.setItem(name, LARGE_ITEM_MARK);
    if (!(await this.#largeItems.setItem(name, { value, date }))) this.#items.removeItem(name);
  }

  async removeLargeItem(key: string): Promise<void> {
    this.removeItem(key);
    await this.#largeItems.removeItem(this.formatStorageKey(key));
  }

  getAllKeys(): string[] {
    const prefix = this.formatStorageKey('');
    return this.#items.keys().flatMap((name) => (name.startsWith(prefix) ? [name.slice(prefix.length)] : []));
  }

  /** Returns the stored value of a key in `ownedKeys`. Other users of the device can't read it. `part` selects one of
   *  several values with this key. */
  own<Value>(key: OwnedKey<Value>, part = ''): StoredValue<Value> {
    return new StoredValue(this.#ownedItems, key.name + part, key.format);
  }

  /** Returns the `part` of each stored value with this key. */
  ownParts({ name }: OwnedKey<unknown>): string[] {
    return this.#ownedItems.keys(name).map((key) => key.slice(name.length));
  }

  /** Removes the values of `ownedKeys` that belong to other users of the device. Values without an owner go to the
   *  present user. */
  forgetOthers(): void {
    this.#ownedItems.settle(Object.values(ownedKeys).map(({ name }) => name));
  }

  formatStorageKey(key: string): string {
    return `${this.#userId}${key}`;
  }

  isCacheEnabledForKey(key: string): boolean {
    if (!this.#userId) return false;
    return (
      OF_ACCOUNT.some((start) => key.startsWith(start)) || this.services.activeProfileService.isMainProfileActive()
    );
  }

  /** Returns whether a value may be stored in the database. Another person's shared records may not, because the
   *  database outlasts the browser tab. */
  #isLargeItemKept(key: string): boolean {
    return isOwnVisit(this.services.user) && this.isCacheEnabledForKey(key);
  }

  get #userId(): string | undefined {
    const { id } = this.services.user;
    return id && String(id);
  }
}

export const LARGE_ITEM_MARK = 'true';
