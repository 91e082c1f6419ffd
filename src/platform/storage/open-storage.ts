import { makeRoom } from './make-room';
import { PageStorage } from './page-storage';

/** Characters that a sign-in and the first lists need at least. */
const ROOM = 20_000;

/** Gives the page storage that can be used, whatever the browser says: some block it, and a full one refuses every
 *  write. Answers whether anything is kept beyond this page. Each page calls this before all else. */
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

/** Nothing as well when the browser has one that refuses calls for which no room is needed. */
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
