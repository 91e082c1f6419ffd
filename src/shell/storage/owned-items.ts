import type { DeviceStorage } from './device-storage';

export const OWNER = '_ownerId';

/** Values that only their owner can read. The owner's id is stored under a second key. */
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
    // Removes the other user's value first, so that it never belongs to the new owner.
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

  /** Removes the values of other users after a sign-in, and gives values without an owner to the present user. Only
   *  keys that begin with one of `names` are changed. */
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
    // Values from earlier versions of the application have no owner yet.
    return owner !== null && owner !== this.userId();
  }
}
