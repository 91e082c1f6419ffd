import type { ICognitoStorage } from './user-pool-client';

/** What makes a remembered device known again. */
const KEPT = /\.(deviceKey|randomPasswordKey|deviceGroupKey)$/;

/** The user pool's storage: tokens live as long as the page, only the secrets of a remembered device stay. */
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
