import { markRaw } from 'vue';
import { declarations } from '../../shell/requests/create-rest-services';
import { FetchClient } from '../../shell/requests/fetch-client';
import type { RestServices } from '../../shell/requests/rest-service';
import { ServiceBuilder } from '../../shell/requests/service-builder';
import type { Services } from '../../shell/services';
import { isFilterMatchingEntity } from '../../shell/storage/filter-matcher';
import { LastItemCache } from '../../shell/storage/last-item-cache';
import { publicCacheService, publicStorageService } from '../../shell/storage/public-storage';

/** Returns the objects with which scripts of sites and clinics send requests to the server and use the stored data.
 *  Scripts find them in the global object `vemo`, or under global names such as `$cs`. */
export function dataNames(services: Services) {
  const { activeProfileService, autoCompleteService, utilService } = services;
  const serviceBuilder = new ServiceBuilder(services);
  serviceBuilder.buildServices(declarations);
  const cacheService = publicCacheService(services.cacheService);
  const storageService = publicStorageService(services.storageService);
  return {
    server: markRaw(serviceBuilder.server),
    core: { serviceBuilder, filterMatcher: { isFilterMatchingEntity } },
    client: { activeProfileService, storageService, cacheService, autoCompleteService, utilService },
    globals: {
      $cs: cacheService,
      $as: autoCompleteService,
      $utils: utilService,
      fetchApi: new FetchClient(services).fetchApi,
      createCacheServiceLastItemOptimized: (key: string, serviceName: keyof RestServices) =>
        new LastItemCache(services, key, serviceName),
    },
  };
}
