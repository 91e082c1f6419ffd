/*
 * Tests the functions for scripts on a real ProfileService, with the server, cache and local
 * storage replaced by fakes. Each test calls open, which loads one record first, because most of
 * these functions read or change the record that the service holds. The returned updateOne shows
 * whether anything was sent to the server.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import type { PatientProfile } from './model/patient-profile';
import { namesForScripts } from './names-for-scripts';
import { ProfileService } from './profile-service';

const items = new Map<string, string>();
// Emptied before each test, so a unit stored by one test can't change the result of another.
beforeEach(() => {
  items.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => items.get(key) ?? null,
    setItem: (key: string, text: string) => items.set(key, text),
  });
});

/** Makes the profile service, which scripts of clinics call `$ps`. */
async function open(record: PatientProfile, flags: Record<string, unknown> = {}) {
  // Answers with the fields it was sent.
  const updateOne = vi.fn(async (_id: string, fields: object) => fields);
  const services = fakeServices({
    activeProfileService: { getId: () => 'martha', isMainProfileActive: () => true, setHasFamilyMembers() {} },
    cacheService: {
      getFromCache: async () => null,
      restoreToCache: async () => {},
    },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    server: { profile: { getAll: async () => [record], updateOne } as never },
    site: { isOnLine: () => true },
    user: { id: 'martha', dates: {}, isShare: false, getFeatureFlag: async (name) => flags[name] },
  });
  const profileService = new ProfileService(services);
  // Must be set before a function is called, because updateProfile runs the class's own method on
  // services.profileService.
  services.profileService = profileService;
  await profileService.profile();
  return { $ps: namesForScripts(services), profileService, updateOne };
}

test('a value is saved with callbacks, and a failure says its reason', async () => {
  const { $ps, updateOne } = await open({ _id: 'r1', userId: 'martha', weight: 150 });
  const [done, fail] = [vi.fn(), vi.fn()];
  await $ps.updateProfile('weight', 160).done(done).fail(fail);
  expect([done.mock.calls.length, fail.mock.calls.length]).toEqual([1, 0]);
  updateOne.mockRejectedValueOnce(new RequestError('', 500));
  // The last fail callback ends the wait. Callbacks of one promise run in the order they were
  // added, so the fail mock has been called by then. The count of done stays at 1 from the first
  // save.
  await new Promise((resolve) => $ps.updateProfile('weight', 170).done(done).fail(fail).fail(resolve));
  expect([done.mock.calls.length, fail.mock.lastCall![0].reason]).toEqual([1, texts.offlineModeMessage]);
});

test('screens save through the same object: a reading that equals the last one stays one', async () => {
  const { $ps, updateOne } = await open({ _id: 'r1', userId: 'martha', pulseRate: 68 });
  await $ps.updateProfile('pulseRate', 68);
  expect(updateOne).not.toHaveBeenCalled();
  // With true as the third argument, a value equal to the current one is sent as well.
  await $ps.updateProfile('pulseRate', 68, true);
  expect(updateOne).toHaveBeenCalledOnce();
});

test('a script changes the record on the page, with its history', async () => {
  const { $ps, profileService } = await open({
    _id: 'r1',
    userId: 'martha',
    bloodPressure: { systolic: 120, diastolic: 80 },
  });
  expect($ps.activeProfileIsLoaded()).toBe(true);
  const { key, value } = $ps.setProfileValue('bloodPressure.systolic', 130);
  // The returned value is a copy made before the change, so it still has 120 and can be passed on
  // as the previous value.
  expect([key, value]).toEqual(['bloodPressure', { systolic: 120, diastolic: 80 }]);
  // dateUpdated is used as the time of the new history entry, and updateOldValues also writes the
  // new list into this object.
  const changes = { dateUpdated: '2026-05-01T10:00:00.000Z' };
  const oldBloodPressures = [{ oldSystolic: 120, oldDiastolic: 80, dateChanged: changes.dateUpdated }];
  expect($ps.updateOldValues(key, value, changes)).toMatchObject({ changed: true, oldKey: 'oldBloodPressures' });
  expect(changes).toMatchObject({ oldBloodPressures });
  expect(await profileService.profile()).toMatchObject({
    bloodPressure: { systolic: 130, diastolic: 80 },
    oldBloodPressures,
  });
  // The entry just added has the same time, so a repeated call counts as a correction. Height has
  // no history at all.
  expect([$ps.updateOldValues(key, value, changes), $ps.updateOldValues('height', 70, changes)]).toEqual([
    { changed: false },
    { changed: false },
  ]);
  // The array is shortened in place: 1002 - 1000 = 2 entries are removed from the front, so the
  // first one left is 2.
  const history = Array.from({ length: 1002 }, (_, place) => place);
  $ps.removeArchivedValues(history);
  expect([history.length, history[0]]).toEqual([1000, 2]);
});

test('units and settings', async () => {
  const { $ps } = await open({}, { enableFamilyAccounts: true, defaultUnits: { isImperial: true } });
  expect([$ps.isMetricLanguage('en'), $ps.isMetricLanguage('bg'), $ps.getDefaultUnit('weightUnit', 'en')]).toEqual([
    false,
    true,
    0,
  ]);
  expect([await $ps.getDefaultMeasurementUnit('en'), await $ps.getDefaultMeasurementUnit('de')]).toEqual([0, 1]);
  // A stored 0 must be returned as 0 and not be taken for a missing value; only text that isn't a
  // number gives the fallback.
  items.set('weightUnitShare', '0');
  expect([$ps.getStorageNumberValue('weightUnitShare', 1), $ps.getStorageNumberValue('none', 1)]).toEqual([0, 1]);
  const record: PatientProfile = {};
  $ps.setShareUnits(record);
  expect(record).toMatchObject({ weightUnit: 0, temperatureUnit: 1 });
  // Starts as false, so the true expected below can only come from the feature flag.
  const viewModel = { enableFamilyAccounts: false };
  await $ps.setEnableFamilyAccountsConfig(viewModel);
  expect([viewModel.enableFamilyAccounts, $ps.capitalizeFirstLetter('weight')]).toEqual([true, 'Weight']);
});
