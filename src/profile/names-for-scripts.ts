import { texts } from '../localization';
import type { Services } from '../shell/services';
import { localItems } from '../shell/storage/device-storage';
import { plainCopy } from '../toolkit';
import { getDefaultMeasurementUnit, getDefaultUnit, isMetricLanguage, setShareUnits } from './display-units';
import type { PatientProfile } from './model/patient-profile';
import { historyAfter, LONGEST_HISTORY } from './model/value-history';
import { ProfileService } from './profile-service';

type Fields = Record<string, unknown>;
type Callback = (answer?: unknown) => void;

/** Returns a promise with the functions `done` and `fail`, which older scripts use. Errors have a `reason`. */
function withCallbacks(work: Promise<void>) {
  const result = work.catch((error: Error) => {
    throw Object.assign(error, { reason: error.message });
  });
  const answer = Object.assign(result, {
    done(callback: Callback) {
      result.then(callback, () => {});
      return answer;
    },
    fail(callback: Callback) {
      result.catch(callback);
      return answer;
    },
  });
  return answer;
}

/** Functions for care protocols and for scripts of clinics. They are copied onto the profile service, so
 *  `updateProfile` replaces the service's own method. */
export const namesForScripts = (services: Services) => ({
  updateProfile(...entry: Parameters<ProfileService['updateProfile']>) {
    return withCallbacks(ProfileService.prototype.updateProfile.apply(services.profileService, entry));
  },

  activeProfileIsLoaded(): boolean {
    const { activeProfileService, profileService } = services;
    const { current } = profileService;
    return Boolean(current) && String(current!.userId) === String(activeProfileService.getId());
  },

  getDefaultUnit,
  getDefaultMeasurementUnit: (language?: string) => getDefaultMeasurementUnit(services, language),
  isMetricLanguage,
  setShareUnits: (record?: PatientProfile | null) => record && Object.assign(record, setShareUnits(record)),

  getStorageNumberValue(key: string, fallback: number): number {
    const number = Number.parseInt(localItems.getItem(key) ?? '', 10);
    return Number.isNaN(number) ? fallback : number;
  },

  /** Changes a value in memory only. `path` is a field, or a part of a field such as "bloodPressure.systolic". */
  setProfileValue(path: string, value: unknown): { key: string; value: unknown } {
    const { profileService } = services;
    const record = plainCopy(profileService.current ?? {}) as Fields;
    const [key, ...parts] = path.split('.') as [string, ...string[]];
    const before = plainCopy(record[key]);
    const last = parts.pop();
    let owner = record;
    for (const part of last ? [key, ...parts] : []) {
      owner[part] ??= {};
      owner = owner[part] as Fields;
    }
    owner[last ?? key] = value;
    profileService.hold(record);
    return { key, value: before };
  },

  /** Adds the replaced value `previous` to the field's history in memory. Also puts the new history into `changes`. */
  updateOldValues(field: string, previous: unknown, changes: Fields & { dateUpdated: string | Date }) {
    const { profileService } = services;
    const record = profileService.current ?? {};
    const history = historyAfter(record, field, previous, new Date(changes.dateUpdated));
    if (!history) return { changed: false };
    const { entries, key } = history;
    profileService.hold({ ...record, [key]: entries });
    changes[key] = entries;
    return { changed: true, oldKey: key, oldValues: record[key] };
  },

  removeArchivedValues(history: unknown[]): void {
    history.splice(0, history.length - LONGEST_HISTORY);
  },

  async setEnableFamilyAccountsConfig(viewModel: { enableFamilyAccounts?: boolean }): Promise<void> {
    const flag = services.user.getFeatureFlag('enableFamilyAccounts');
    await services.navigation.guardSlowPromise(flag);
    viewModel.enableFamilyAccounts = Boolean(await flag);
  },

  capitalizeFirstLetter: (text: string) => text.charAt(0).toLocaleUpperCase(texts._language) + text.slice(1),
});
