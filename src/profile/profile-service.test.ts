/*
 * Checks how the profile service reads, keeps, changes and saves the record of the active person.
 * `open` makes the service with a fake server, cache and state, which the tests alter between
 * calls to play a switch of the person, a lost connection or a refused save. Changes appear in
 * `current` before the server answers, so many tests hold back or refuse an answer and then look
 * at what is left. The fake cache works only for the account holder, so a member's record has to
 * survive in memory.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../localization';
import { english } from '../localization/texts/english';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import type { FamilyMember } from './model/family';
import type { PatientProfile } from './model/patient-profile';
import { ProfileService } from './profile-service';

beforeEach(() => Object.assign(texts, english, { _language: 'en' }));

const martha: PatientProfile = {
  _id: 'r1',
  userId: 'martha',
  firstName: 'Martha',
  lastName: 'Jensen',
  weight: 150,
  weightUnit: 1,
  familyMembers: [{ _id: 'sofie', firstName: 'Sofie', lastName: 'Jensen' } as FamilyMember],
};
const sofie: PatientProfile = { _id: 'r2', userId: 'sofie', parentId: 'martha', firstName: 'Sofie', weight: 119 };

/** Makes the service. The fake server returns the record of the person who is active at the time of the request. */
function open() {
  // New for each test. Tests replace or delete its entries and leave the shared constants `martha`
  // and `sofie` as they are.
  const server: Record<string, PatientProfile> = { martha, sofie };
  const cache = new Map<string, unknown>();
  const state = { activeId: 'martha', isOnLine: true, isTyping: false };
  // Looks up the active person when it is called, so a switch before the call changes whose record
  // comes. A deleted entry gives error 404, as for a member who has been removed.
  const getAll = vi.fn(async () => {
    const record = server[state.activeId];
    if (!record) throw new RequestError('This person is not in your family.', 404);
    return [record];
  });
  // Answers with just the fields that were sent and leaves `server` unchanged. A complete record
  // after a save therefore has to come from merging.
  const updateOne = vi.fn(async (_id: string, fields: Partial<PatientProfile>) => fields as PatientProfile);
  const isMain = () => state.activeId === 'martha';
  const outdate = vi.fn();
  // Writes only for the account holder, but returns the date in either case.
  const addToCache = vi.fn(async (key: string, value: unknown, date = new Date()) => {
    if (isMain()) cache.set(key, value);
    return date;
  });
  const setHasFamilyMembers = vi.fn();
  const services = fakeServices({
    activeProfileService: {
      setHasFamilyMembers,
      getId: () => state.activeId,
      setId: (id) => {
        state.activeId = id;
      },
      isMainProfileActive: isMain,
    },
    cacheService: {
      getFromCache: async <Value>(key: string) => (isMain() ? ((cache.get(key) ?? null) as Value) : null),
      addToCache,
      outdate,
      // Writes without a date, unlike `addToCache`. The last test relies on this difference.
      restoreToCache: async (key, value) => void (isMain() && cache.set(key, value)),
    },
    reports: { trackError: vi.fn() },
    requests: { getJSON: async <Reply>() => ({ profile: server.martha }) as Reply },
    server: { profile: { getAll, updateOne } as never },
    site: { isOnLine: () => state.isOnLine },
    user: { id: 'martha', dates: { profile: '1' }, isShare: false, newsCount: 1 },
    viewService: { holdsEntries: () => state.isTyping },
  });
  const profileService = new ProfileService(services);
  return {
    addToCache,
    cache,
    getAll,
    outdate,
    profileService,
    server,
    setHasFamilyMembers,
    state,
    updateOne,
    user: services.user,
  };
}

test('the record is read once, and again when the service has a newer one', async () => {
  const { cache, getAll, profileService, user } = open();
  // Both calls start before an answer has come and have to share one request. The call after them
  // is answered without a request.
  await Promise.all([profileService.profile(), profileService.profile()]);
  await profileService.profile();
  expect(getAll).toHaveBeenCalledTimes(1);
  user.dates.profile = '2';
  // The fake cache doesn't compare dates, so the outdated copy is removed by hand.
  cache.clear();
  await profileService.profile();
  expect(getAll).toHaveBeenCalledTimes(2);
});

test('the device learns whether there is a family as soon as the record is read', async () => {
  const { profileService, server, setHasFamilyMembers } = open();
  await profileService.profile();
  expect(setHasFamilyMembers).toHaveBeenLastCalledWith(Boolean(martha.familyMembers));
  // An empty list has to count as no family, although `Boolean([])` would be true.
  server.martha = { ...martha, familyMembers: [] };
  await profileService.refreshProfile();
  expect(setHasFamilyMembers).toHaveBeenLastCalledWith(false);
});

test('a family member’s record is read anew with each news, since the service dates only the account holder’s', async () => {
  const { getAll, profileService, state, user } = open();
  state.activeId = 'sofie';
  await profileService.profile();
  await profileService.profile();
  expect(getAll).toHaveBeenCalledTimes(1);
  // The date of the profile stays the same here; the higher count alone causes the second read.
  user.newsCount++;
  await profileService.profile();
  expect(getAll).toHaveBeenCalledTimes(2);
});

test('an answer that comes after a switch of the person is nobody else’s', async () => {
  const { profileService, state } = open();
  const reading = profileService.profile();
  // Switches while the first reading is still under way. The caller who asked for Martha's record
  // then gets Sofie's, as the active person's.
  state.activeId = 'sofie';
  expect(await reading).toEqual(sofie);
  expect(profileService.current).toEqual(sofie);
});

test('a value that the service refuses is put back with its history, and nothing else is', async () => {
  const { profileService, updateOne } = open();
  await profileService.profile();
  updateOne.mockRejectedValueOnce(new RequestError('500', 500));
  // Not awaited, so that the next line sees the change before the refusal. The weight is given in
  // kilograms and kept here in pounds: 80 × 2.2046 = 176.37. The previous 150 goes into the
  // history.
  const saving = profileService.updateProfile('weight', 80);
  expect(profileService.current).toMatchObject({ weight: 176.37, oldWeights: [{ oldValue: 150 }] });
  // Saved with success while the weight is refused, so undoing the weight mustn't touch it. The
  // text "64" becomes the number 64.
  await profileService.updateProfile('pulseRate', '64');
  await expect(saving).rejects.toThrow(english.offlineModeMessage);
  expect(profileService.current).toMatchObject({ weight: 150, pulseRate: 64 });
  // The history didn't exist before the change, so it has to be gone again and not just empty.
  expect(profileService.current?.oldWeights).toBeUndefined();
});

test('of two changes of one value under way, the second stays when the service refuses the first', async () => {
  const { profileService, updateOne } = open();
  await profileService.profile();
  // The two answers are used up in order: the first save is refused and the second one succeeds.
  updateOne.mockRejectedValueOnce(new RequestError('500', 500));
  // The second request ends only after the first one has failed.
  updateOne.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve)));
  // Both saves start without waiting for each other.
  const saves = [{ weight: 160, firstName: 'Marta' }, { weight: 155 }].map((one) =>
    profileService.updateProfileEntity(one),
  );
  // Waits for both, whereas `Promise.all` would reject with the first refusal and end the test.
  await Promise.allSettled(saves);
  // The refused save wrote 160 and "Marta". Its name goes back to "Martha", but its weight isn't
  // put back to 150, because 155 has replaced it since.
  expect(profileService.current).toMatchObject({ weight: 155, firstName: 'Martha' });
});

test('only the field and its time are sent; an equal value sends nothing and is still announced', async () => {
  const { profileService, updateOne } = open();
  await profileService.profile();
  const announced = vi.fn();
  profileService.bind('profilePropertyChanged', announced);
  // 68.04 kg are 150 pounds after rounding, which is the stored weight, so there is nothing to
  // send.
  await profileService.updateProfile('weight', 68.04);
  expect(updateOne).not.toHaveBeenCalled();
  // One part of the blood pressure is changed, but the whole object is sent, with null for the
  // part that has no value. The event names the object too, not the path.
  await profileService.updateProfile('bloodPressure.systolic', '120');
  expect(updateOne).toHaveBeenCalledWith('r1', {
    bloodPressure: { systolic: 120, diastolic: null },
    dateUpdated: expect.any(String),
  });
  expect(announced.mock.calls.map(([{ propName }]) => propName)).toEqual(['weight', 'bloodPressure']);
});

test('who looks at a shared record keeps a unit for themselves', async () => {
  const { profileService, updateOne, user } = open();
  // Works after `open`, because `user` is the same object that the service holds.
  Object.assign(user, { id: 'share', isShare: true, profileVisible: true });
  await profileService.profile();
  await profileService.saveValue('weightUnit', 0);
  // The unit changes in `current`, and no request is made for it.
  expect([profileService.current?.weightUnit, updateOne.mock.calls.length]).toEqual([0, 0]);
});

test('a reading that equals the last one is stored with its day', async () => {
  const { profileService, updateOne } = open();
  await profileService.profile();
  const entered = vi.fn();
  profileService.bind('valueEntered', entered);
  // The third argument makes the difference to the test above, where the same 68.04 is not sent.
  // Here the equal weight is sent, and the 150 also enters the history with its date.
  await profileService.updateProfile('weight', 68.04, true);
  expect(updateOne).toHaveBeenCalledWith('r1', { weight: 150, dateUpdated: expect.any(String) });
  expect(profileService.current?.oldWeights).toEqual([{ oldValue: 150, dateChanged: expect.any(String) }]);
  expect(entered).toHaveBeenCalledOnce();
});

test('who switches to another person while a save runs keeps both apart', async () => {
  const { cache, profileService, state, updateOne } = open();
  await profileService.profile();
  // Assigned only when the fake request starts, so it can't be called before then.
  let refuse!: (error: Error) => void;
  updateOne.mockImplementationOnce(() => new Promise((_resolve, reject) => (refuse = reject)));
  const saving = profileService.updateProfile('weight', 80);
  // The request doesn't have to start within the call above. Without this wait `refuse` could
  // still be undefined, and the switch could come before the request.
  await vi.waitFor(() => expect(updateOne).toHaveBeenCalled());
  state.activeId = 'sofie';
  // Makes Sofie's record the current one before Martha's save fails.
  await profileService.profile();
  refuse(new RequestError('500', 500));
  await expect(saving).rejects.toThrow();
  // Undoing Martha's weight must not write into Sofie's record, and the copy of Martha's record
  // has to hold the old weight again.
  expect(profileService.current).toEqual(sofie);
  expect(cache.get('profile')).toEqual(martha);
});

test('a change that is saved after a switch to somebody else is there when its person is shown again', async () => {
  const { cache, outdate, profileService, server, state, updateOne } = open();
  await profileService.profile();
  // Switches the person in the middle of the request. The save still succeeds, and the server
  // holds the new name.
  updateOne.mockImplementationOnce(async (_id, fields) => {
    state.activeId = 'sofie';
    server.martha = { ...martha, ...fields };
    return server.martha;
  });
  await profileService.updateProfileEntity({ firstName: 'Marta' });
  expect(await profileService.profile()).toEqual(sofie);
  // The copy still has the old name, because the cache can't be written for Martha while Sofie is
  // active. It is therefore marked as outdated, so that it isn't taken for the current record
  // later.
  expect(cache.get('profile')).toEqual(martha);
  expect(outdate).toHaveBeenCalledWith('profile');
});

test('a member’s record stays readable when it can’t be read again, with what was saved', async () => {
  const { getAll, profileService, state, user } = open();
  state.activeId = 'sofie';
  await profileService.profile();
  getAll.mockRejectedValue(new RequestError('', 0));
  // The new date asks for another read, which fails from now on. The record in memory has to do.
  user.dates.profile = '2';
  expect(await profileService.profile()).toEqual(sofie);
  // The server answers with the weight alone, so the first name shows that the answer is merged
  // into the known record.
  expect(await profileService.updateProfileEntity({ weight: 121 })).toMatchObject({ firstName: 'Sofie', weight: 121 });
  state.isOnLine = false;
  expect(await profileService.profile()).toMatchObject({ firstName: 'Sofie', weight: 121 });
});

test('a change before the record of the next person has come is nobody’s', async () => {
  const { profileService, state, updateOne } = open();
  await profileService.profile();
  // The person has changed, but her record hasn't been read. A change now could otherwise land in
  // Martha's record, which was read before.
  state.activeId = 'sofie';
  await expect(profileService.updateProfile('weight', 80)).rejects.toThrow();
  await expect(profileService.updateProfileEntity({ weight: 80 })).rejects.toThrow();
  expect(updateOne).not.toHaveBeenCalled();
  // The refused changes have left nothing behind in the record that is read next.
  expect(await profileService.profile()).toEqual(sofie);
});

test('a member removed on another device leads back to the account holder', async () => {
  const { profileService, server, state } = open();
  state.activeId = 'sofie';
  // Reading Sofie's record now gives error 404, and the holder's list below no longer has her.
  // Together they play a removal on another device.
  delete server.sofie;
  server.martha = { ...martha, familyMembers: [] };
  const announced = vi.fn();
  profileService.bind('activeMemberRemoved', announced);
  expect(await profileService.profile()).toMatchObject({ firstName: 'Martha' });
  // The switch back is announced once, and the caller already gets the account holder's record.
  expect([state.activeId, announced.mock.calls.length]).toEqual(['martha', 1]);
  expect(profileService.current?.familyMembers).toEqual([]);
});

test('a removed member stays until what was typed about them is left', async () => {
  const { profileService, server, state } = open();
  state.activeId = 'sofie';
  await profileService.profile();
  delete server.sofie;
  server.martha = { ...martha, familyMembers: [] };
  // Makes the view service report unsaved entries, which hold back the switch.
  state.isTyping = true;
  expect(await profileService.refreshProfile()).toMatchObject({ firstName: 'Sofie' });
  // Has no effect yet: Sofie stays active, and the removal is remembered for her.
  profileService.removal.leave();
  expect([state.activeId, profileService.removal.isOf('sofie')]).toEqual(['sofie', true]);
  state.isTyping = false;
  // The same call now switches at once, and Martha's record is there without another `await`.
  profileService.removal.leave();
  expect([state.activeId, profileService.current?.firstName]).toEqual(['martha', 'Martha']);
});

test('what can’t be read from the service is shown from the device’s copy, but not changed on it', async () => {
  const { getAll, profileService } = open();
  await profileService.profile();
  getAll.mockRejectedValue(new RequestError('offline', 0));
  // Showing the record falls back to the copy. `readStoredProfile` passes the error on instead, so
  // that no change is based on an old copy.
  expect(await profileService.refreshProfile()).toMatchObject({ firstName: 'Martha' });
  await expect(profileService.readStoredProfile({ userId: 'martha' })).rejects.toThrow('offline');
});

test('offline with nothing kept there is an empty record, and nothing can be saved', async () => {
  const { profileService, state, updateOne } = open();
  state.isOnLine = false;
  // The empty record has no `_id`. The reason is kept in `problem`, and a later save is refused
  // with the same text.
  expect(await profileService.profile()).toEqual({ userId: 'martha', bloodPressure: {} });
  expect(String(profileService.problem)).toBe(english.offlineModeMessage);
  await expect(profileService.updateProfile('weight', 80)).rejects.toThrow(english.offlineModeMessage);
  expect(updateOne).not.toHaveBeenCalled();
});

test.each([
  ['without an account', true, english.accountNeeded],
  ['with one', false, english.serverErrorMessage],
])('where the service has no record of somebody %s, the connection isn’t to blame', async (_who, isAnonymous, text) => {
  const { getAll, profileService, user } = open();
  Object.assign(user, { isAnonymous });
  // The request succeeds with an empty list. This differs from a failed request, so the text about
  // being offline would be wrong here.
  getAll.mockResolvedValue([]);
  expect(await profileService.profile()).toEqual({ userId: 'martha', bloodPressure: {} });
  await expect(profileService.updateProfile('weight', 80)).rejects.toThrow(text);
  // `hasFamilyMembers` doesn't reject, because it is called when a patient asks a doctor. Patients without a record can
  // do that too.
  expect(await profileService.hasFamilyMembers()).toBe(false);
});

test('a mother isn’t taken for somebody without a family when her record can’t be read', async () => {
  const { getAll, profileService } = open();
  const refusal = new RequestError('refused', 500);
  // Only the first read fails. That error has to reach the caller as it is, because the answer
  // false would mean that there is no family.
  getAll.mockRejectedValueOnce(refusal);
  await expect(profileService.hasFamilyMembers()).rejects.toBe(refusal);
  // The failure isn't remembered: the second call reads again and finds the list.
  expect(await profileService.hasFamilyMembers()).toBe(true);
});

test('an account holder without a name isn’t given that of the child who is shown', async () => {
  const { profileService, server, state } = open();
  const family = async () => (await profileService.getAllFamilyMembers()).map((one) => [one.displayName, one.initials]);
  // Gives Sofie's record the list of the family, in which she is the only entry. It has no name
  // for the account holder.
  server.sofie = { ...sofie, familyMembers: martha.familyMembers };
  state.activeId = 'sofie';
  // The holder is shown as "You" without initials instead of getting Sofie's name. "Jensen" is
  // missing in Sofie's own record, but her entry in the list has it.
  expect(await family()).toEqual([
    ['You', ''],
    ['Sofie Jensen', 'SJ'],
  ]);
});

test('a change made here doesn’t make the copy of the record look newer than its read', async () => {
  const { addToCache, cache, profileService, user } = open();
  await profileService.profile();
  const date = user.dates.profile;
  // Forgets the call made by the first read, so that only calls caused by the changes below would
  // count.
  addToCache.mockClear();
  await profileService.updateProfile('pulseRate', '64');
  await profileService.updateProfileEntity({ sex: 2 });
  profileService.updateLabResults([]);
  // Waits for the copy, since `updateLabResults` isn't awaited. The three changes have to be in it
  // together.
  await vi.waitFor(() => expect(cache.get('profile')).toMatchObject({ pulseRate: 64, sex: 2, labResults: [] }));
  // The changes reach the copy without `addToCache`, which would give it a new date, and the date
  // of the profile stays that of the read.
  expect([addToCache.mock.calls, user.dates.profile]).toEqual([[], date]);
});
