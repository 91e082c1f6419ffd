import type { DeviceStorage } from './device-storage';

export const OWNER = '_ownerId';

/** Values of one user, whose keys don't contain the user's id. The owner's id is stored beside each value, and for
 *  other users the value doesn't exist. A value without an owner comes from an earlier version, and goes to the first
 *  user who starts. */
export class OwnedItems {
  constructor(
    private readonly items: DeviceStorage,
    private readonly userId: () => string | undefined,
  ) {}

  getItem(key: string): string | null {
    return this.#isForeign(key) ? null : this.items.getItem(key);
  }

  setItem(key: string, text: string): void {
    const userId = this.userId();
    if (!userId) return;
    // Removes the old value first, so that it never belongs to the new owner.
    if (this.#isForeign(key)) this.items.removeItem(key);
    this.items.setItem(key + OWNER, userId);
    // If the storage had no room for the owner's id, the value isn't stored either.
    if (this.items.getItem(key + OWNER) === userId) this.items.setItem(key, text);
  }

  removeItem(key: string): void {
    this.items.removeItem(key);
    this.items.removeItem(key + OWNER);
  }

  keys(start: string): string[] {
    return this.items.keys().filter((key) => key.startsWith(start) && !key.endsWith(OWNER) && !this.#isForeign(key));
  }

  /** Removes other users' values after a sign-in, and gives those without an owner to this user. Only for keys that
   *  begin with one of `names`. */
  settle(names: string[]): void {
    const userId = this.userId();
    if (!userId) return;
    for (const key of this.items.keys()) {
      if (key.endsWith(OWNER) || !names.some((name) => key.startsWith(name))) continue;
      if (this.#isForeign(key)) this.removeItem(key);
      else this.items.setItem(key + OWNER, userId);
    }
  }

  #isForeign(key: string): boolean {
    const owner = this.items.getItem(key + OWNER);
    return owner !== null && owner !== this.userId();
  }
}
