import type { ShellServices } from '../services';
import { isOwnVisit } from '../user/own-visit';
import { DeviceStorage } from './device-storage';
import { type OwnedKey, ownedKeys } from './keys';
import { type LargeItem, LargeItems } from './large-items';
import { OwnedItems } from './owned-items';
import { StoredValue } from './stored-value';

/** What belongs to the account and not to the family member shown. */
const OF_ACCOUNT = ['shares', 'messages', 'askDoctorHelpShown'];

/** Values of the signed-in user. While a family member is active, most keys answer nothing and drop what is written. */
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

  /** A copy of the server's records. */
  setCopy(key: string, value: string): void {
    if (this.isCacheEnabledForKey(key)) this.#items.setCopy(this.formatStorageKey(key), value);
  }

  removeItem(key: string): void {
    this.#items.removeItem(this.formatStorageKey(key));
  }

  async getLargeItem(key: string): Promise<unknown> {
    return (await this.getDatedItem(key))?.value ?? null;
  }

  /** A large one, with the date that it was stored with. */
  async getDatedItem(key: string): Promise<LargeItem | null> {
    return this.#isLargeItemKept(key) ? this.#largeItems.getItem(this.formatStorageKey(key)) : null;
  }

  /** The browser's storage holds a mark for each value of the database, so that looking for one needs no wait. */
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

  /** A value of the register that other users of the device must not see. `part` names one of several. */
  own<Value>(key: OwnedKey<Value>, part = ''): StoredValue<Value> {
    return new StoredValue(this.#ownedItems, key.name + part, key.format);
  }

  /** What `part` was of all values that are there. */
  ownParts({ name }: OwnedKey<unknown>): string[] {
    return this.#ownedItems.keys(name).map((key) => key.slice(name.length));
  }

  /** Removes what another user of the device left under keys of the register, and keeps what nobody owned. */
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

  /** The database outlasts the tab, and nothing of somebody else's records may stay on the device. */
  #isLargeItemKept(key: string): boolean {
    return isOwnVisit(this.services.user) && this.isCacheEnabledForKey(key);
  }

  get #userId(): string | undefined {
    const { id } = this.services.user;
    return id && String(id);
  }
}

export const LARGE_ITEM_MARK = 'true';
