/*
 * Tests `PatientAppHooks` together with the real payload queue, profile, storage and cache
 * services, while the server and the page around them are fakes. `page` builds the services for
 * one start of the application. Several fakes write to the shared `log`, so that tests can compare
 * the order of events and requests. The device's storage lasts for a whole test, so a second
 * `page()` acts as the next start on the same device. `beforeEach` renews the log and the storage,
 * and makes the service reachable again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { Application } from '../../toolkit';
import { fakeServices } from '../fake-services';
import { PayloadQueue } from '../notifications/payload-queue';
import { PayloadTypes } from '../notifications/payloads';
import { RequestError } from '../requests/request-error';
import type { Services } from '../services';
import { ActiveProfileService } from '../storage/active-profile-service';
import { CacheService } from '../storage/cache-service';
import { FakeStorage } from '../storage/fake-storage';
import { StorageService } from '../storage/storage-service';
import type { UserData } from '../user/user-data';
import { AppState } from './app-state';
import { PatientAppHooks } from './patient-app-hooks';

const NOON = '2024-01-05T12:00:00.000Z';
const LATER = '2024-01-05T13:00:00.000Z';

let log: string[];
let storage: FakeStorage;
let isReachable: boolean;

/**
 * Builds the services and hooks of one start. `user` overrides parts of the fake user data, and
 * `filled` is the promise that tells the hooks when the first screen is filled.
 */
function page(user: Partial<UserData> = {}, filled: Promise<unknown> = Promise.resolve()) {
  // All four lists have the date at which the fake clock starts.
  const dates = Object.fromEntries(
    ['activeConditions', 'activeTreatments', 'oldConditions', 'oldTreatments'].map((name) => [name, NOON]),
  );
  const entity = (name: string) => ({
    // The filter is logged before the check of `isReachable`, so requests that fail are counted
    // too. The id is made from the entity's name, and "condition-1" therefore turns up again in
    // the filter for completed treatments.
    getWhere: async (filter: { isActive: boolean }) => {
      log.push(`${name} ${JSON.stringify(filter)}`);
      if (!isReachable) throw new RequestError('offline', 0);
      return [{ _id: `${name}-1` }];
    },
  });
  const services = fakeServices({
    app: new Application(),
    appState: new AppState(),
    appRequests: { register: () => {}, handleWaiting: async () => void log.push('links') },
    moduleService: {
      trigger: (event: string) => void log.push(event),
      refreshCurrentModule: () => void log.push('section'),
      defaultViewReady: Promise.resolve(),
    } as never,
    page: { storage, defaultSection: 'search', isNativeShell: false },
    payloadTypes: new PayloadTypes(),
    reports: { trackError: (error) => void log.push(`error ${error}`) },
    sectionService: { currentSection: 'search' },
    server: { condition: entity('condition'), treatment: entity('treatment') } as never,
    site: { isOnLine: () => true, redirectToLogin: () => void log.push('sign in') },
    tabSetups: [],
    user: { id: 'u1', dates, customData: {}, getFeatureFlag: async () => undefined, ...user },
  });
  // The constructors of these services take the whole services object, so they can be called only
  // once it exists.
  services.payloadQueue = new PayloadQueue(services);
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  // Shows in the log when features are told to read their data again, and so its place among the
  // other steps.
  services.appState.bind('running', () => log.push('news'));
  return { services, hooks: new PatientAppHooks(services, filled) };
}

/**
 * Returns the length of each list by its name. It awaits the lists, so requests that are still
 * running have ended when it resolves.
 */
const lists = async ({ user }: Services) =>
  Object.fromEntries(
    await Promise.all(Object.entries(user.data!).map(async ([name, list]) => [name, (await list)!.length] as const)),
  );

beforeEach(() => {
  [log, storage, isReachable] = [[], new FakeStorage(), true];
  // Only `Date` is faked: timers and promises run as usual, and the time stands still until a test
  // sets it.
  vi.useFakeTimers({ now: new Date(NOON), toFake: ['Date'] });
  // `page` hands the same object to the services, so both ways to the device's storage show the
  // same entries.
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  vi.stubGlobal('vemoraEnvironment', 'production');
  vi.stubGlobal('featuresConfig', { ordavioIntegrationEnabled: false });
});

test('at the start features read what is new, then come the notifications that waited, then the links', async () => {
  const { services, hooks } = page();
  services.payloadTypes.register('message', { process: ({ messageId }) => void log.push(`message ${messageId}`) });
  for (const messageId of ['1', '2']) services.payloadQueue.add({ type: 'message', messageId });
  await hooks.onAppInitialize();
  // Message 3 arrives in the background. The return without a connection must leave it in the
  // queue and add nothing to the log.
  hooks.onPauseApp();
  services.payloadQueue.add({ type: 'message', messageId: '3' });
  hooks.onResumeAppOffline();
  expect(log).toEqual(['news', 'section', 'appStartedEvent', 'message 1', 'message 2', 'links']);
  hooks.onResumeApp();
  // The first six entries belong to the start. The return repeats "news" and "section", but not
  // "appStartedEvent" or "links".
  expect(log.slice(6)).toEqual(['news', 'section', 'message 3']);
});

// An empty object counts as no account: with the integration enabled, the application then doesn't
// run, and the user is sent to the sign-in page.
test.each<[string, boolean, object | undefined, boolean]>([
  ['without the partner platform', false, undefined, true],
  ['with it and an account there', true, { site: 'x' }, true],
  ['with it and no account there', true, {}, false],
])('the application runs %s: %#', async (_how, ordavioIntegrationEnabled, profileOrdavioData, runs) => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.stubGlobal('featuresConfig', { ordavioIntegrationEnabled });
  const { services, hooks } = page({ customData: { profileOrdavioData } });
  await hooks.onAppInitialize();
  expect(services.appState.isRunning).toBe(runs);
  expect(log.includes('sign in')).toBe(!runs);
});

test('whoever is shown before the page is filled gets their own lists, and not those of the one before', async () => {
  // Receives the promise's `resolve`, so that the test decides when the first screen is filled.
  let fill = () => {};
  const { hooks, services } = page({}, new Promise<void>((resolve) => (fill = resolve)));
  const { activeProfileService } = services;
  const ofPerson = () => {
    const person = activeProfileService.getId();
    const entity = { getWhere: async () => [{ _id: person }] };
    return { condition: entity, treatment: entity };
  };
  // A getter, so that each access to `server` gives entities for the person shown at that moment.
  Object.defineProperty(services, 'server', { get: ofPerson });
  activeProfileService.setId('child');
  hooks.preloadInitialData();
  // The switch comes after the preload has been requested but before the page is filled. If the
  // lists were tied to the earlier person, they would contain "child".
  activeProfileService.setId('u1');
  fill();
  const { activeConditions, activeTreatments } = services.user.data!;
  expect(await Promise.all([activeConditions, activeTreatments])).toEqual([[{ _id: 'u1' }], [{ _id: 'u1' }]]);
});

test('a tab that can’t be set up doesn’t keep the others away', async () => {
  const { services, hooks } = page();
  // The first set-up rejects. `onTabStripInit` must still resolve, run the second one and pass the
  // error to `trackError`.
  services.tabSetups.push(
    () => Promise.reject(new Error('protocols')),
    async () => void log.push('other tab'),
  );
  await hooks.onTabStripInit(services.app.tabStrip, Promise.resolve(), Promise.resolve());
  expect(log).toEqual(['other tab', 'error Error: protocols']);
});

// Without a title in the flag, the tab keeps its own label. With `enableContentHub: false` the
// title is ignored as well, and the tab stays hidden.
test.each([
  [undefined, 'Find a doctor', true],
  [{ enableContentHub: false, contentHubPageTitle: 'en: Discover' }, 'Find a doctor', true],
  [{ enableContentHub: true }, 'Find a doctor', false],
  [{ enableContentHub: true, contentHubPageTitle: 'en: Discover, bg: Открийте' }, 'Discover', false],
])('with the flag %j the tab of the content hub reads %s, hidden: %s', async (flag, label, isHidden) => {
  // The title holds several languages in one text. With "en", "en: Discover, bg: Открийте" gives
  // "Discover".
  texts._language = 'en';
  const { services, hooks } = page({ getFeatureFlag: async () => flag } as never);
  const { tabStrip } = services.app;
  tabStrip.tabs = [{ id: 'contenthub', label: 'Find a doctor', icon: '', isHidden: true }];
  await hooks.onTabStripInit(tabStrip, Promise.resolve(), Promise.resolve());
  expect(tabStrip.tabs[0]).toMatchObject({ label, isHidden });
});

test('the health record’s lists load once, and from the device at the next start', async () => {
  const first = page();
  first.hooks.preloadInitialData();
  first.hooks.preloadInitialData();
  expect(await lists(first.services)).toEqual({
    activeConditions: 1,
    activeTreatments: 1,
    oldConditions: 1,
    oldTreatments: 1,
  });
  // Four requests for two calls of `preloadInitialData`. The one for completed treatments comes
  // last, because its filter needs the ids of conditions that were read before.
  expect(log).toEqual([
    'condition {"isActive":true}',
    'treatment {"isActive":true}',
    'condition {"isActive":false}',
    'treatment {"isActive":false,"conditionId":{"$in":["condition-1"]}}',
  ]);
  // New services with the same storage. The log still has four entries afterwards, so all lists
  // came from the device.
  const second = page();
  second.hooks.preloadInitialData();
  await lists(second.services);
  expect(log).toHaveLength(4);
});

test('the lists of another family member take the place of those before', async () => {
  const { services, hooks } = page();
  hooks.preloadInitialData();
  await lists(services);
  services.activeProfileService.setId('child');
  await lists(services);
  // One request for each of the two people.
  expect(log.filter((entry) => entry === 'condition {"isActive":true}')).toHaveLength(2);
});

test('completed treatments are not asked for with the conditions of a family member shown before', async () => {
  const { services, hooks } = page();
  services.activeProfileService.setId('child');
  hooks.preloadInitialData();
  // Taken before the switch, since `user.data` holds the lists of the next person afterwards.
  const ofChild = services.user.data!.oldTreatments;
  services.activeProfileService.setId('u1');
  expect(await ofChild).toEqual([]);
  await lists(services);
  // The only request with condition ids is the one for "u1". The child's list ended empty without
  // sending its own.
  expect(log.filter((entry) => entry.includes('conditionId'))).toHaveLength(1);
});

test('a share that hides its data asks for none', async () => {
  const { services, hooks } = page({ isShare: true, dataVisible: false });
  hooks.preloadInitialData();
  expect(Object.values(await lists(services))).toEqual([0, 0, 0, 0]);
  // The lists are empty because nothing was requested, not because the service returned nothing.
  expect(log).toEqual([]);
});

test('what the user adds to a list that couldn’t be read doesn’t hide the rest of it', async () => {
  const { services, hooks } = page();
  isReachable = false;
  hooks.preloadInitialData();
  // A list that can't be read resolves as empty and doesn't reject.
  expect((await lists(services)).activeConditions).toBe(0);
  // The clock is now past the date of the lists. Judged by time alone, a list with just the new
  // entry would look up to date.
  vi.setSystemTime(new Date(LATER));
  await services.cacheService.addToCache('activeConditions', [{ _id: 'new' }]);
  services.cacheService.addToTempCache('oldConditions', []);

  isReachable = true;
  log = [];
  hooks.onResumeApp();
  await lists(services);
  // Only requests have a "{" in their log entry. All four lists are read again, including the two
  // that were changed in the meantime.
  expect(log.filter((entry) => entry.includes('{'))).toHaveLength(4);
  log = [];
  hooks.onResumeApp();
  await lists(services);
  // After a successful read, another return raises the events but requests no list.
  expect(log).toEqual(['news', 'section']);
  await services.cacheService.addToCache('activeConditions', [{ _id: 'new' }, { _id: 'condition-1' }]);
  expect(await services.cacheService.getFromCache('activeConditions')).toHaveLength(2);
});

test('user data with missing values leaves a device that the next start can read', () => {
  // Starts again on the same storage. `known` is user data that is already there before the stored
  // values are read.
  const nextStart = (known?: Partial<UserData>) => {
    const { services, hooks } = page(known);
    hooks.getConfigFromCache(storage);
    return services.user;
  };
  // `connectToMD` and `medicineHtmlsBasePath` are missing here. The next start must find false and
  // an empty text for them.
  page().hooks.loadVemoData({ id: 'u1', dates: {}, labPanelsVersion: '7' }, storage);
  expect(storage.getItem('connectToMD')).toBe('false');
  expect(nextStart()).toMatchObject({ connectToMD: false, labPanelsVersion: '7', medicineHtmlsBasePath: '' });
  // "undefined" isn't valid JSON. A device that holds this text must still start, with the value
  // false.
  storage.setItem('connectToMD', 'undefined');
  expect(nextStart().connectToMD).toBe(false);
  // Newer user data overrides the stored values.
  const newer = { connectToMD: true, labPanelsVersion: '8', medicineHtmlsBasePath: '/medicines' };
  expect(nextStart(newer)).toMatchObject(newer);
});
