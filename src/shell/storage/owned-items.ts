import type { DeviceStorage } from './device-storage';

const OWNER = '_ownerId';

/** Values under plain names that belong to one user all the same: the owner's id lies beside each. For anybody else
 *  they don't exist. A value without an owner comes from an earlier version and counts as the user's own. */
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
    this.items.setItem(key, text);
  }

  removeItem(key: string): void {
    this.items.removeItem(key);
    this.items.removeItem(key + OWNER);
  }

  /** For the moment when somebody else has signed in. */
  removeForeign(): void {
    if (!this.userId()) return;
    for (const name of this.items.keys()) {
      const key = name.endsWith(OWNER) ? name.slice(0, -OWNER.length) : undefined;
      if (key !== undefined && this.#isForeign(key)) this.removeItem(key);
    }
  }

  #isForeign(key: string): boolean {
    const owner = this.items.getItem(key + OWNER);
    return owner !== null && owner !== this.userId();
  }
}
