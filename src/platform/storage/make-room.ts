import { keysOf } from './page-storage';

/** Suffix for keys in the storage. The date of a cached record is stored under the record's own key with this
 *  suffix. */
const DATE = '_dateUpdated';

/** Cache eviction: removes the largest cached records until `hasRoom` returns true. The server still has them. */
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
