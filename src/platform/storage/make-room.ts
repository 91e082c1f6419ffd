import { keysOf } from './page-storage';

/** Every copy of the server's records has its date beside it. */
const DATE = '_dateUpdated';

/** Copies of the server's records give way to what only the device has, the largest first. They are loaded again when
 *  somebody needs them, and are of all users that this device has seen. Answers whether there is room now. */
export function makeRoom(storage: Storage, hasRoom: () => boolean): boolean {
  const copies = keysOf(storage).flatMap((date) => {
    if (!date.endsWith(DATE)) return [];
    const name = date.slice(0, -DATE.length);
    return [{ name, date, size: storage.getItem(name)?.length ?? 0 }];
  });
  copies.sort((one, other) => other.size - one.size);
  return copies.some(({ name, date }) => {
    storage.removeItem(date);
    storage.removeItem(name);
    return hasRoom();
  });
}
