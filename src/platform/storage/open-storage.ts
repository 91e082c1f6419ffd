import { makeRoom } from './make-room';
import { PageStorage } from './page-storage';

/** Number of characters that must be free in a storage, because a sign-in and the data for the first screen need at
 *  least that many. */
const ROOM = 20_000;

/** Replaces a full or blocked storage with one in memory. Returns whether `localStorage` outlives the page. */
export function openStorage(): boolean {
  const isKept = open('localStorage');
  open('sessionStorage');
  return isKept;
}

function open(name: 'localStorage' | 'sessionStorage'): boolean {
  const storage = find(name);
  if (storage && (hasRoom(storage) || makeRoom(storage, () => hasRoom(storage)))) return true;
  Object.defineProperty(globalThis, name, { value: new PageStorage(storage), configurable: true });
  return false;
}

/** Returns the browser's storage. Returns undefined if the browser blocks it, or if even reading from it throws an
 *  error. */
function find(name: 'localStorage' | 'sessionStorage'): Storage | undefined {
  try {
    const storage = globalThis[name];
    storage.getItem('room');
    storage.key(0);
    storage.removeItem('room');
    return storage;
  } catch {
    return undefined;
  }
}

function hasRoom(storage: Storage): boolean {
  try {
    storage.setItem('room', ' '.repeat(ROOM));
    storage.removeItem('room');
    return true;
  } catch {
    return false;
  }
}
