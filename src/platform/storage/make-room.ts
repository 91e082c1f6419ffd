import { keysOf } from './page-storage';

/** Suffix for keys in the storage. The date of a cached record is stored under the record's own key with this
 *  suffix. */
const DATE = '_dateUpdated';

/** Cache eviction: removes cached records until `hasRoom` returns true, the largest first. These records can be loaded
 *  from the server again, but the data that is about to be stored may exist only on this device. Records of other users
 *  are removed as well. Returns whether there is enough room now. */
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
