/*
 * Gives clinics' scripts variants of the storage and cache methods that answer at once for small
 * values and with a promise for those in the browser's database. Both functions pass `forScripts`
 * the service together with the methods that differ. For stored items the caller chooses the path
 * with `large`; for the cache, `isLargeDbItem` chooses it by key.
 */
import { forScripts } from '../helpers/for-scripts';
import type { CacheService } from './cache-service';
import type { StorageService } from './storage-service';

/** Storage service for clinics' scripts. If `large` is true, the value is in the browser's database. */
export const publicStorageService = (service: StorageService) =>
  forScripts(service, {
    getItem: (key: string, large?: boolean) => (large ? service.getLargeItem(key) : service.getItem(key)),
    setItem: (key: string, value: string, large?: boolean) =>
      large ? service.setLargeItem(key, value) : service.setItem(key, value),
    removeItem: (key: string, large?: boolean) => (large ? service.removeLargeItem(key) : service.removeItem(key)),
  });

/** Cache service for clinics' scripts. `getFromCache` returns a promise only for lists in the browser's database. */
export const publicCacheService = (cache: CacheService) => {
  const getSmallItem = (key: string, ignoreValidity?: boolean) =>
    ignoreValidity || cache.isObjectValidSafe(key) ? cache.getSmallItem<object>(key) : null;
  // The date is worked out before the write, so that it can be returned without waiting for the
  // promise of `cache.addToCache`.
  const addToCache = (key: string, value: unknown, date = cache.dateOf(key, value)) => {
    cache.addToCache(key, value, date);
    return date;
  };
  return forScripts(cache, {
    getFromCache: (key: string, ignoreValidity?: boolean) =>
      cache.isLargeDbItem(key) ? cache.getFromCache(key, ignoreValidity) : getSmallItem(key, ignoreValidity),
    addToCache,
    addToCacheAsync: cache.addToCache,
    updateCache(key: string, fields: object, date?: Date) {
      if (cache.isLargeDbItem(key)) return cache.updateCache(key, fields, date);
      // A missing or outdated value gives null, so nothing is written and the result is undefined.
      const value = getSmallItem(key);
      return value ? addToCache(key, Object.assign(value, fields), date) : undefined;
    },
    isObjectValid: cache.isObjectValidSafe,
  });
};
