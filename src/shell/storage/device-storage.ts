import { makeRoom } from '../../platform/storage/make-room';
import { keysOf } from '../../platform/storage/page-storage';

let isLossReported = false;

/** The browser's storage. It can get full or be blocked while the page is open. Reading a value then returns null, and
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

  /** Stores a value that only this device has. If the storage is full, cached copies of server records are removed to
   *  make room. */
  setItem(key: string, text: string): void {
    this.#keep(key, (area) => {
      const write = () => area.setItem(key, text);
      if (!succeeds(write) && !makeRoom(area, () => succeeds(write))) write();
    });
  }

  /** Stores a cached copy of server records, if there is enough room left. */
  setCopy(key: string, text: string): void {
    this.#keep(key, (area) => area.setItem(key, text));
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

  /** Runs `write`. If it fails, the old value is removed, because it must not pass for the new one. */
  #keep(key: string, write: (area: Storage) => void): void {
    try {
      write(this.area());
    } catch (error) {
      this.removeItem(key);
      reportLoss(error);
    }
  }
}

function succeeds(write: () => void): boolean {
  try {
    write();
    return true;
  } catch {
    return false;
  }
}

export const localItems = new DeviceStorage(() => localStorage);
export const sessionItems = new DeviceStorage(() => sessionStorage);

/** Reports once that the storage is full or blocked. */
export function reportLoss(error: unknown): void {
  if (isLossReported) return;
  isLossReported = true;
  // The browser's message isn't sent: it contains the key, and a key can contain the name of an illness.
  reportError(new Error(`The device keeps no more data: ${error instanceof Error ? error.name : 'unknown reason'}`));
}
