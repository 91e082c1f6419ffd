import { keysOf } from './page-storage';

/** End of the key that holds the date of a cached record. The rest is the key of the record itself. */
const DATE = '_dateUpdated';

/** Cache eviction: removes cached records of the server, whichever user they belong to, the largest first, until
 *  `hasRoom` returns true. Data that only this device has needs the room, and cached records can be loaded again.
 *  Returns whether there is room now. */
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
