import { makeRoom } from '../../platform/storage/make-room';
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

  /** Copies of what the server has give way to it. */
  setItem(key: string, text: string): void {
    this.#keep(key, (area) => {
      const write = () => area.setItem(key, text);
      if (!succeeds(write) && !makeRoom(area, () => succeeds(write))) write();
    });
  }

  /** Of what the server has, too: takes only the room that is left. */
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

  /** What can't be kept leaves nothing behind: an older value must not pass for the new one. */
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

/** Once for a page: a full storage refuses every write. The browser's own message holds the key, and keys can hold
 *  names of illnesses. */
export function reportLoss(error: unknown): void {
  if (isLossReported) return;
  isLossReported = true;
  reportError(new Error(`The device keeps no more data: ${error instanceof Error ? error.name : 'unknown reason'}`));
}
