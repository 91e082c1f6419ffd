import { keysOf } from '../../platform/storage/page-storage';

let isLossReported = false;

/** The browser's storage can get full while the page runs, or be closed from outside. Reading then answers nothing, and
 *  the application goes on. */
export class DeviceStorage {
  constructor(private readonly area: () => Storage) {}

  getItem(key: string): string | null {
    try {
      return this.area().getItem(key);
    } catch {
      return null;
    }
  }

  /** What can't be kept leaves nothing behind: an older value must not pass for the new one. */
  setItem(key: string, text: string): void {
    try {
      this.area().setItem(key, text);
    } catch (error) {
      this.removeItem(key);
      reportLoss(error);
    }
  }

  removeItem(key: string): void {
    try {
      this.area().removeItem(key);
    } catch (error) {
      reportLoss(error);
    }
  }

  keys(): string[] {
    try {
      return keysOf(this.area());
    } catch {
      return [];
    }
  }
}

export const localItems = new DeviceStorage(() => localStorage);
export const sessionItems = new DeviceStorage(() => sessionStorage);

/** Once for a page: a full storage refuses every write. The browser's own message holds the key, and keys can hold
 *  names of illnesses. */
export function reportLoss(error: unknown): void {
  if (isLossReported) return;
  isLossReported = true;
  reportError(new Error(`The device keeps no more data: ${error instanceof Error ? error.name : 'unknown reason'}`));
}
