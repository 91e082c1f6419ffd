import type { ICognitoStorage } from './user-pool-client';

/** Keys of the secrets by which the user pool recognises a remembered device. */
const KEPT = /\.(deviceKey|randomPasswordKey|deviceGroupKey)$/;

/** Storage for the user pool's client. Keeps tokens in memory only, and the secrets of a remembered device in
 *  `localStorage`. */
export class PoolStorage implements ICognitoStorage {
  private readonly memory = new Map<string, string>();

  getItem(key: string): string | null {
    return KEPT.test(key) ? localStorage.getItem(key) : (this.memory.get(key) ?? null);
  }

  setItem(key: string, value: string): void {
    if (KEPT.test(key)) localStorage.setItem(key, value);
    else this.memory.set(key, value);
  }

  removeItem(key: string): void {
    if (KEPT.test(key)) localStorage.removeItem(key);
    else this.memory.delete(key);
  }

  clear(): void {
    this.memory.clear();
  }
}
