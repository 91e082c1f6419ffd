export { ActiveProfileService } from './active-profile-service';
export { CacheService } from './cache-service';
export { LastItemCache } from './last-item-cache';
export { StorageService } from './storage-service';
