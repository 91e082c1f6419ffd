/*
 * Puts the services for requests and storage onto the shared `services` object, and afterwards
 * gives scripts their own view of them. `createDataServices` has to run first, because `dataNames`
 * reads the finished services from that object. Scripts get some of the same instances, such as
 * `utilService`, but wrappers for cache and storage and a separately built `server`.
 */
import { markRaw } from 'vue';
import { AutoCompleteService } from '../shell/requests/auto-complete-service';
import { FetchClient } from '../shell/requests/fetch-client';
import { Requests } from '../shell/requests/requests';
import type { RestServices } from '../shell/requests/rest-service';
import { createRestServices, declarations } from '../shell/requests/rest-services';
import { ServiceBuilder } from '../shell/requests/service-builder';
import { UtilService } from '../shell/requests/util-service';
import type { Services } from '../shell/services';
import { ActiveProfileService } from '../shell/storage/active-profile-service';
import { CacheService } from '../shell/storage/cache-service';
import { filterMatcher } from '../shell/storage/filter-matcher';
import { LastItemCache } from '../shell/storage/last-item-cache';
import { publicCacheService, publicStorageService } from '../shell/storage/public-storage';
import { StorageService } from '../shell/storage/storage-service';

/** Requests, storage and what stands on them. The user data is the first that needs them. */
export function createDataServices(services: Services): void {
  // The constructors all get the same `services`. One that reads another service while it runs
  // finds just what has been assigned by then, so keep the order.
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  services.requests = new Requests(services);
  services.server = createRestServices(services);
  services.autoCompleteService = new AutoCompleteService(services);
  services.utilService = new UtilService(services);
}

/** Their names for scripts, as members of `vemo` and as globals of the page. */
export function dataNames(services: Services) {
  const { activeProfileService, autoCompleteService, utilService } = services;
  const serviceBuilder = new ServiceBuilder(services);
  // Has to come before `serviceBuilder.server` is read for the result.
  serviceBuilder.buildServices(declarations);
  // Made once and handed out under two names, so `client.cacheService` and `$cs` are the same
  // object.
  const cacheService = publicCacheService(services.cacheService);
  const storageService = publicStorageService(services.storageService);
  // `markRaw` keeps Vue from turning `server` and `core` into reactive proxies.
  return {
    server: markRaw(serviceBuilder.server),
    core: markRaw({ serviceBuilder, filterMatcher }),
    client: { activeProfileService, storageService, cacheService, autoCompleteService, utilService },
    globals: {
      $cs: cacheService,
      $as: autoCompleteService,
      $utils: utilService,
      fetchApi: new FetchClient(services).fetchApi,
      // Creates a new cache on each call, so a script has to keep the one it gets.
      createCacheServiceLastItemOptimized: (key: string, serviceName: keyof RestServices) =>
        new LastItemCache(services, key, serviceName),
    },
  };
}
