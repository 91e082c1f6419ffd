import type { DeviceStorage } from './device-storage';

export const OWNER = '_ownerId';

/** Values under plain names that belong to one user all the same: the owner's id lies beside each. For anybody else
 *  they don't exist. A value without an owner comes from an earlier version: it goes to the first user who starts. */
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
    // The old value goes first, so that it never gets the new owner.
    if (this.#isForeign(key)) this.items.removeItem(key);
    this.items.setItem(key + OWNER, userId);
    // A full storage may have had no room for the owner.
    if (this.items.getItem(key + OWNER) === userId) this.items.setItem(key, text);
  }

  removeItem(key: string): void {
    this.items.removeItem(key);
    this.items.removeItem(key + OWNER);
  }

  keys(start: string): string[] {
    return this.items.keys().filter((key) => key.startsWith(start) && !key.endsWith(OWNER) && !this.#isForeign(key));
  }

  /** Somebody has signed in: removes what others left, and marks what has no owner yet. Each key begins with one of
   *  `names`. */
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
