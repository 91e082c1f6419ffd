/*
 * Checks what the profile's first screen shows while people are loaded, switched or can't be read,
 * and also the rules for names, age and blood type. `open` builds the view model on fake services
 * that share one `state` object. Its `activeId` decides which record a read returns, `arrival`
 * delays the read and `problem` makes Sofie's fail. Tests of switching first load one person, then
 * choose another and compare the name, readings and selection.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { wait } from '../../shell/helpers/wait';
import { offlineError, RequestError } from '../../shell/requests/request-error';
import { activePersonOf } from '../indicator/active-person';
import type { FamilyMember } from '../model/family';
import type { PatientProfile } from '../model/patient-profile';
import { nameRules } from '../rules/names';
import { ageOf, bloodTypeOf } from './person-facts';
import { ProfileHomeViewModel } from './profile-home-view-model';

beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
});

const sofie = { _id: 'sofie', firstName: 'Sofie', lastName: 'Jensen' } as FamilyMember;
/**
 * The spaces around the first name and the empty last name are deliberate: the screen must show
 * "Martha" and the initial "M". The weight is her only vital sign, so she has exactly one reading.
 */
const martha: PatientProfile = {
  _id: 'r1',
  userId: 'martha',
  weight: 150,
  firstName: ' Martha ',
  lastName: '',
  familyMembers: [sofie],
};

/** Makes the view model. `kept` contains the values in the device's storage. */
function open(activeId: string, kept = new Map<string, string>()) {
  /** `arrival` delays the response with the record. */
  const state: { activeId: string; arrival?: Promise<void>; problem?: Error } = { activeId };
  const showMessage = vi.fn();
  const read = async (): Promise<PatientProfile> => {
    // The active id is examined after this wait, so a delayed response belongs to whoever is
    // active when it arrives.
    await state.arrival;
    // A failed read resolves with an empty record instead of rejecting. The error itself is
    // available through `problem` and `unread`.
    if (state.problem && state.activeId === 'sofie') return {};
    if (state.activeId !== 'sofie') return martha;
    // This record has no vital signs, so Sofie has no readings. `parentFullName` is the only
    // source of the account holder's name while her record is loaded.
    return { ...sofie, _id: 'r2', sex: 2, parentId: 'martha', parentFullName: 'Martha Holm', familyMembers: [sofie] };
  };
  // Declared ahead of its value because `announce` needs the view model and the view model needs
  // the services. No record may be announced before the constructor has returned.
  let home: ProfileHomeViewModel;
  const profileService = {
    current: null as PatientProfile | null,
    get problem() {
      return state.problem;
    },
    // The error counts only while Sofie is active, so going back to Martha clears it even though
    // `state.problem` is still set.
    get unread() {
      return state.activeId === 'sofie' ? state.problem : undefined;
    },
    bind: () => () => {},
    profile: read,
    /** Replaces the record and updates the screen, as `ProfileService` does. */
    announce: vi.fn((profile: PatientProfile) => {
      profileService.current = profile;
      home.rebind(profile);
    }),
    updateProfileObject: (profile: PatientProfile) => profileService.announce(profile),
  };
  const services = fakeServices({
    activeProfileService: {
      getId: () => state.activeId,
      setId: (id) => {
        state.activeId = id;
        // The application still has Martha's record in memory, and shows it immediately.
        if (id === 'martha') profileService.announce(martha);
        // The read isn't awaited: `setId` returns at once and the record is announced later. For
        // Martha this is a second announcement.
        void read().then(profileService.announce);
      },
      isMainProfileActive: () => state.activeId === 'martha',
    },
    dialogs: { showMessage },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    profileRows: [],
    profileService,
    storageService: { getItem: (key) => kept.get(key) ?? null, setItem: (key, value) => void kept.set(key, value) },
    user: { customData: {}, id: 'martha', isShare: false, getFeatureFlag: async () => true },
  });
  home = new ProfileHomeViewModel(services);
  return { announce: profileService.announce, home, services, showMessage, state };
}

/**
 * Gives undefined if nobody in the switcher is selected.
 */
const chosen = (home: ProfileHomeViewModel) => home.formattedFamilyMembers.find(({ selected }) => selected)?.name;

// The id "removed" belongs to nobody in the family, so the selection has to fall back to the
// account holder.
test('the switcher names the user first, and somebody who left the family leaves the user chosen', async () => {
  const { home } = open('removed');
  await home.load();
  expect(home.formattedFamilyMembers.map(({ name }) => name)).toEqual(['You', 'Sofie']);
  expect([chosen(home), home.getName, home.getInitials]).toEqual(['You', 'Martha', 'M']);
});

test('relatives of one first name are told apart, in the switcher and above their records', () => {
  const familyMembers = [1950, 2015].map(
    (year) => ({ _id: `of ${year}`, firstName: 'Ivan', birthDate: { year } }) as FamilyMember,
  );
  const { home } = open('martha');
  home.rebind({ ...martha, familyMembers });
  expect(home.formattedFamilyMembers.map(({ name }) => name)).toEqual(['You', 'Ivan (1950)', 'Ivan (2015)']);
  // The id matches the second relative, so the name comes from the same list of distinguished
  // names as in the switcher.
  const grandson = { userId: 'of 2015', firstName: 'Ivan', familyMembers };
  expect(activePersonOf(grandson, false, true)?.name).toBe('Ivan (2015)');
});

test('a clinic’s own letters stand for the account holder as for the family', async () => {
  // Replaces the rule for initials with the first two letters of the last name. "Holm" from
  // `parentFullName` then gives "Ho", and "Jensen" gives "Je".
  vi.spyOn(nameRules, 'getInitialsFromName').mockImplementation((_first, last = '') => last.slice(0, 2));
  const { home } = open('sofie');
  await home.load();
  expect(home.formattedFamilyMembers.map(({ initials }) => initials)).toEqual(['Ho', sofie.lastName!.slice(0, 2)]);
});

test('the person already shown is not read again; another one is announced to all screens', async () => {
  const { announce, home } = open('martha');
  await home.load();
  await home.selectFamilyMember('martha');
  // This also proves that `load` itself announces nothing. Otherwise the mock would already have a
  // call here.
  expect(announce).not.toHaveBeenCalled();
  await home.selectFamilyMember('sofie');
  expect([chosen(home), announce.mock.lastCall?.[0].firstName]).toEqual(['Sofie', 'Sofie']);
});

test('somebody whose record is on its way is shown with nothing of the person before', async () => {
  const { home, state } = open('martha');
  await home.load();
  expect(home.readings).toHaveLength(1);
  const look = async (id: string) => {
    let arrive = () => {};
    // The promise has to be in place before the switch, because the read picks it up when it
    // starts. The executor runs synchronously, so `arrive` is already the real resolver on the
    // next line.
    state.arrival = new Promise((resolve) => {
      arrive = resolve;
    });
    const switching = home.selectFamilyMember(id);
    // Leaves time for the switch to take effect while the record is still held back.
    await wait(20);
    const early = [home.getName, home.readings.length, home.isParentProfile];
    arrive();
    await switching;
    return [early, [home.getName, home.readings.length, home.isParentProfile]];
  };
  // Sofie's name is known early from the family list, but Martha's reading must be gone at once.
  expect(await look('sofie')).toEqual([
    ['Sofie Jensen', 0, false],
    ['Sofie Jensen', 0, false],
  ]);
  // Martha's record is in memory, so her reading is back before the response arrives.
  expect(await look('martha')).toEqual([
    ['Martha', 1, true],
    ['Martha', 1, true],
  ]);
});

test('the apps are the account holder’s, and wait for them while somebody else is shown', async () => {
  const { home, services } = open('martha');
  await home.load();
  services.user.customData.protocolsEnabled = true;
  const available = () => [home.protocolsAvailable, home.hasProtocols];
  expect(available()).toEqual([true, true]);
  await home.selectFamilyMember('sofie');
  // The apps are unavailable while Sofie is shown, but `hasProtocols` stays true because it
  // concerns the account holder.
  expect(available()).toEqual([false, true]);
});

test('whoever had no apps at the last visit gets no place for them, which would go again', async () => {
  // All three visits share this map, as visits on one device share its storage.
  const kept = new Map<string, string>();
  const visit = (ready: () => Promise<void>, problem = '') => {
    const { home, services } = open('martha', kept);
    services.user.customData.protocolsEnabled = true;
    services.featureParts = { ready } as never;
    services.cacheService = { problemOf: () => problem } as never;
    services.protocolService = { getInstalledProtocols: async () => [], getAllProtocols: async () => [{}] } as never;
    return home;
  };
  // A list that could not be read isn't remembered as empty.
  await visit(async () => {}, 'Please try again').load();
  const first = visit(async () => {});
  const loading = first.load();
  // Undefined means "not known yet". An empty list here would mean that the failed visit had been
  // remembered.
  expect(first.installedProtocols).toBeUndefined();
  await loading;
  const next = visit(() => new Promise(() => {}));
  // Not awaited, because `ready` never settles. The empty list must come from storage alone.
  void next.load();
  expect(next.installedProtocols).toEqual([]);
});

test.each([offlineError(), RequestError.of({ status: 401 })])(
  'when somebody can’t be read the person before stays, and the text says why: %s',
  async (problem) => {
    const { home, showMessage, state } = open('martha');
    await home.load();
    // Set only after Martha has loaded, so that there is a person to return to.
    state.problem = problem;
    await home.selectFamilyMember('sofie');
    expect([state.activeId, chosen(home), home.getName, home.readings.length]).toEqual(['martha', 'You', 'Martha', 1]);
    expect(showMessage).toHaveBeenCalledWith(problem);
  },
);

test('while a child can’t be read, their documents don’t pass for the user’s own', async () => {
  const { home, state } = open('sofie');
  state.problem = offlineError();
  await home.load();
  // Nobody was shown before, so there is nobody to return to. Unlike an id outside the family, a
  // failed read must not select "You".
  expect([home.problem, chosen(home)]).toEqual([state.problem.message, undefined]);
});

test('"Apps" waits for its part, and says when that can’t be had', async () => {
  const { home, services, showMessage } = open('martha');
  const addProtocol = vi.fn();
  let arrive = () => {};
  const ready = () =>
    new Promise<void>((resolve) => {
      // Only a call of `ready` installs this function, so `addProtocol` must call `ready`
      // synchronously. Otherwise `arrive` would do nothing and the test would hang.
      arrive = () => {
        services.protocolService = { addProtocol } as never;
        resolve();
      };
    });
  services.featureParts = { ready } as never;
  const opening = home.addProtocol();
  expect(addProtocol).not.toHaveBeenCalled();
  arrive();
  await opening;
  expect(addProtocol).toHaveBeenCalledOnce();
  services.featureParts = { ready: async () => Promise.reject(new Error('missing')) } as never;
  await home.addProtocol();
  // "Exactly once" also covers the first, successful opening, which must show no message.
  expect(showMessage).toHaveBeenCalledExactlyOnceWith(new Error('missing'));
});

test('a share without the profile says so, and offers no family', async () => {
  const { home } = open('martha');
  home.rebind(null);
  expect([home.getName, home.facts, home.readings, home.formattedFamilyMembers]).toEqual(['Not shared', [], [], []]);
});

// The reference day is 23 December 2026, since months count from 0. A birthday on that very day
// already counts, hence 26, while one on the next day gives 25. A bare year is simply subtracted.
test.each([
  [{ birthDate: { day: 24, month: 12, year: 2000 } }, 25],
  [{ birthDate: { day: 23, month: 12, year: 2000 } }, 26],
  [{ birthYear: 1990 }, 36],
  [{}, undefined],
])('the age of %j', (record, age) => {
  expect(ageOf(record, new Date(2026, 11, 23))).toBe(age);
});

// Rhesus factor 0 stands for plus and 1 for minus. An unknown factor leaves the group without a
// sign, and a factor without a group gives nothing.
test.each([
  [{ bloodType: 'A', rhesusFactor: 1 }, 'A−'],
  [{ bloodType: 'AB', rhesusFactor: 0 }, 'AB+'],
  [{ bloodType: 'A', rhesusFactor: null }, 'A'],
  [{ bloodType: null, rhesusFactor: 1 }, ''],
] as const)('the blood type of %j', (record, text) => {
  expect(bloodTypeOf(record)).toBe(text);
});
