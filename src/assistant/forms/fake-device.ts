/*
 * Gives tests a storage service backed by a fake storage that they can inspect and clear.
 */
import { FakeStorage } from '../../shell/storage/fake-storage';
import type { StorageService } from '../../shell/storage/storage-service';
import { StoredValue } from '../../shell/storage/stored-value';

/** Fake storage of a device, for tests with forms. */
export function fakeDevice() {
  const storage = new FakeStorage();
  const storageService: Pick<StorageService, 'own'> = {
    // The name and the part together form the key, so "a" with part "m1" is stored under "am1".
    own: ({ format, name }, part = '') => new StoredValue(storage, name + part, format),
  };
  return { storage, storageService };
}
