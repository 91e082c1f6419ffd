/** Values of the signed-in user. While a family member is active, most keys answer nothing and drop what is written. */
export interface StorageService {
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
  getAllKeys(): string[];
}

export interface ActiveProfileService {
  /** the family member shown, or nothing */
  getId(): string | null;
  setId(profileId: string): void;
  isMainProfileActive(): boolean;
  hasFamilyMembers(): boolean;
  setHasFamilyMembers(flag: boolean): void;
}

/** Collections kept on the device until the server reports a newer change. */
export interface CacheService {
  getFromCache<Value>(key: string, ignoreValidity?: boolean): Promise<Value | null>;
  addToCache(key: string, value: unknown, date?: Date): Promise<Date>;
  addToTempCache(key: string, value: unknown, date?: Date): Date;
  restoreToCache(key: string, value: unknown): Promise<void>;
  updateCache(key: string, fields: object, date?: Date): Promise<Date | undefined>;
  invalidate(key: string): void;
  isObjectValidSafe(key: string, date?: Date): boolean;
  setCacheDate(key: string, date?: Date): void;
  getCacheDate(key: string): Date | null;
  /** Never rejects: an old copy, else `fallback`, stands in. */
  getInitialData<Value>(key: string, load: () => Promise<Value>, fallback: Value): Promise<Value>;
}
