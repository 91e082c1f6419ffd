/*
 * Exercises the profile, storage and cache services together on in-memory storages and a fake
 * IndexedDB. `page()` builds new services over the same device, so a value that a second page
 * finds must come from the device and not from memory. Most tests store or load a list, then
 * change the server's date, the person shown or the user, and check what can still be read.
 * 'images' stands for small values and 'allProtocols' for those in the database.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { RequestError } from '../requests/request-error';
import { ServiceClock } from '../requests/service-clock';
import { ActiveProfileService } from './active-profile-service';
import { CacheService } from './cache-service';
import { FakeStorage } from './fake-storage';
import { forgetLastUser } from './forget-user';
import { ownedKeys, stored } from './keys';
import { publicCacheService, publicStorageService } from './public-storage';
import { StorageService } from './storage-service';

const NOON = '2024-01-05T12:00:00.000Z';
const LATER = '2024-01-05T13:00:00.000Z';

let storage: FakeStorage;

beforeEach(() => {
  // Fakes nothing but `Date`. Timers stay real, so the asynchronous work of the fake database can
  // finish without the test moving a clock.
  vi.useFakeTimers({ now: new Date(NOON), toFake: ['Date'] });
  // Both storages are replaced before each test, but the database isn't. A new test on
  // 'allProtocols' should therefore not count on an empty database.
  storage = new FakeStorage();
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  // Sends 'allProtocols' down the database path. Without this setting, the tests of large lists
  // would no longer test the database.
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: ['allProtocols'] } });
  vi.stubGlobal('reportError', vi.fn());
});

/** Creates the services of a page that this user opens. All pages share one device. */
function page({ userId = 'u1', isOnLine = true } = {}) {
  const services = fakeServices({
    page: { storage },
    site: { isOnLine: () => isOnLine },
    user: { id: userId, dates: { images: NOON, allProtocols: NOON } },
  });
  // The real services are put on the same object that they receive. `StorageService` looks up the
  // user and the profile service there at each call, so a test can change `user` on a running page
  // and see the effect.
  services.serviceClock = new ServiceClock();
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  return services;
}

/** Creates a load that ends when the test calls `finish`. */
function slowLoad() {
  // Gets its value when `load` is called, not before. Tests therefore wait until `load` has been
  // called before they finish it.
  let finish!: (value: string[]) => void;
  const load = vi.fn(() => new Promise<string[]>((resolve) => (finish = resolve)));
  // The wrapper looks up `finish` when the test calls it. Returning the variable itself would hand
  // out undefined, because no load has started at this point.
  return { load, finish: (value: string[]) => finish(value) };
}

test('while a family member is shown, only what belongs to the account is read and written', () => {
  const { storageService, activeProfileService } = page();
  storageService.setItem('images', 'mine');
  storageService.setItem('shares', 'ours');
  activeProfileService.setId('child');
  // This write is dropped, because 'images' isn't among the beginnings in `OF_ACCOUNT`. If it went
  // through, it would replace 'mine' under the key 'u1images'.
  storageService.setItem('images', "the child's");
  expect([storageService.getItem('images'), storageService.getItem('shares')]).toEqual([null, 'ours']);
  activeProfileService.setId('u1');
  expect(storageService.getItem('images')).toBe('mine');
  // The third key comes from `setId`, which stores the choice under 'u1activeProfileId'.
  // `getAllKeys` cuts off the 'u1'.
  expect(storageService.getAllKeys()).toEqual(['images', 'shares', 'activeProfileId']);
});

test.each([null, 'child'])('a window that shows %s goes on with them when it starts anew', (person) => {
  // For null, nothing is stored, so the window starts with nobody chosen.
  if (person) storage.setItem('u1activeProfileId', person);
  const here = page().activeProfileService;
  expect(here.getId()).toBe(person);
  const ofThisWindow = sessionStorage;
  // A new session storage stands for another window, while `localStorage` stays shared as on one
  // device.
  vi.stubGlobal('sessionStorage', new FakeStorage());
  page().activeProfileService.setId('brother');
  vi.stubGlobal('sessionStorage', new FakeStorage());
  // A third window has no session of its own yet, so it takes the latest choice on the device.
  expect(page().activeProfileService.getId()).toBe('brother');
  vi.stubGlobal('sessionStorage', ofThisWindow);
  // Back in the first session, a restart must give the first person again. In the null case this
  // means that "nobody chosen" has to be remembered too, or the restart would pick up 'brother'.
  expect([here.getId(), page().activeProfileService.getId()]).toEqual([person, person]);
});

test.each(['images', 'allProtocols'])('%s are read from the device until the server has a newer date', async (key) => {
  const load = vi.fn(async () => ['a']);
  const { cacheService, user } = page();
  expect(await cacheService.getInitialData(key, load, [])).toEqual(['a']);
  // The new page has nothing in memory, so the unchanged count of loads proves that the copy was
  // read from the device.
  expect(await page().cacheService.getInitialData(key, load, [])).toEqual(['a']);
  expect(load).toHaveBeenCalledTimes(1);
  // The copy dates from 12:00 and the server now names 13:00, so the copy is outdated. It isn't
  // deleted: reading with `true` still returns it.
  user.dates[key] = LATER;
  expect(await cacheService.getFromCache(key)).toBeNull();
  expect(await cacheService.getFromCache(key, true)).toEqual(['a']);
  await cacheService.getInitialData(key, load, []);
  expect(load).toHaveBeenCalledTimes(2);
});

test.each([
  ['a day fast', 24, true],
  ['a day slow', -24, true],
  ['a day fast, where answers don’t name their time', 24, false],
  ['a day slow, where answers don’t name their time', -24, false],
])('with a clock that is %s, copies are kept and hide nothing new', async (_case, hours, isTimeNamed) => {
  const { cacheService, serviceClock, user } = page();
  // Shows why a copy can't simply be dated by the device. A day fast, it would bear 6 January and
  // hide the change of 5 January, 13:00. A day slow, it would bear 4 January and look outdated at
  // once beside the server's date of 5 January, 12:00.
  vi.setSystemTime(Date.parse(NOON) + hours * 3_600_000);
  // The `Date` header is how the service clock learns the server's time. In the cases without it,
  // the same results must come about with no such hint.
  if (isTimeNamed) serviceClock.hear(new Response('', { headers: { Date: new Date(NOON).toUTCString() } }));
  const changes = {
    loaded: () => cacheService.getInitialData('images', async () => ['a'], []),
    changed: () => cacheService.addToCache('images', ['a']),
    replaced: () => cacheService.outdate('images'),
  };
  // Runs with a known date of the last change and with none.
  for (const dates of [{ images: NOON }, {}] as Record<string, string>[])
    for (const [change, make] of Object.entries(changes)) {
      // Copies the dates, because storing a list writes into `user.dates`. Otherwise, one change
      // would leave its date behind for the next.
      user.dates = { ...dates };
      await make();
      // The name of the change is part of the compared value so that a failure tells which one it
      // was.
      expect([change, await cacheService.getFromCache('images')]).toEqual([
        change,
        change === 'replaced' ? null : ['a'],
      ]);
      user.dates = { images: LATER };
      expect([change, await cacheService.getFromCache('images')]).toEqual([change, null]);
    }
});

test('without a connection or an answer, the old copy stands in, else the fallback', async () => {
  const load = vi.fn(() => Promise.reject(new RequestError('offline', 0)));
  // Nothing is stored yet, so the failed load leaves the fallback.
  expect(await page().cacheService.getInitialData('images', load, ['none'])).toEqual(['none']);
  // A copy from 1970 is older than the server's date, so a load is tried first. The copy is
  // returned because that load fails.
  await page().cacheService.addToCache('images', ['old'], new Date(0));
  expect(await page().cacheService.getInitialData('images', load, ['none'])).toEqual(['old']);
  expect(load).toHaveBeenCalledTimes(2);
  // Offline, the load isn't even tried, so the count stays at two.
  expect(await page({ isOnLine: false }).cacheService.getInitialData('images', load, ['none'])).toEqual(['old']);
  expect(load).toHaveBeenCalledTimes(2);
});

test('a child’s list that can’t be read says nothing of one’s own, which is empty', async () => {
  const { activeProfileService, cacheService } = page();
  const problem = new RequestError('not in your family', 404);
  // An empty list that was read successfully must stay distinct from a list that couldn't be read.
  await cacheService.getInitialData('images', async () => [], []);
  activeProfileService.setId('child');
  await cacheService.getInitialData('images', () => Promise.reject(problem), []);
  expect(cacheService.problemOf('images')).toBe(problem.message);
  // The problem was noted while the child was shown, under the same name 'images'. It must not
  // carry over to the user's own list.
  activeProfileService.setId('u1');
  expect(cacheService.isUnread('images')).toBe(false);
});

test('what another window has read meanwhile isn’t missing any more', async () => {
  const { cacheService } = page();
  await cacheService.getInitialData('images', () => Promise.reject(new RequestError('refused', 500)), []);
  await page().cacheService.getInitialData('images', async () => [], []);
  // `expect.unreachable` throws when called, so this read has to be answered by the copy that the
  // other page stored.
  await cacheService.getInitialData('images', expect.unreachable, []);
  expect(cacheService.isUnread('images')).toBe(false);
});

test('a collection is loaded once at a time for each member of the family, and never stored for another', async () => {
  const { cacheService, activeProfileService } = page();
  const mine = slowLoad();
  const childs = slowLoad();
  activeProfileService.setId('child');
  const first = cacheService.getInitialData('images', childs.load, []);
  // Joins the load that is already running for the child, so `childs.load` is called once for both
  // callers.
  const second = cacheService.getInitialData('images', childs.load, []);
  await expect.poll(() => childs.load).toHaveBeenCalledTimes(1);
  activeProfileService.setId('u1');
  // The name is the same, but another person is shown, so this call must start its own load rather
  // than join the child's.
  const third = cacheService.getInitialData('images', mine.load, []);
  await expect.poll(() => mine.load).toHaveBeenCalledTimes(1);
  mine.finish(['mine']);
  // The child's answer comes last, when the user's own records are shown again. It must reach its
  // two callers without replacing the stored copy ['mine'].
  childs.finish(["the child's"]);
  expect(await Promise.all([first, second, third])).toEqual([["the child's"], ["the child's"], ['mine']]);
  expect(await cacheService.getFromCache('images')).toEqual(['mine']);
});

test('a change on the server during a load makes the copy old', async () => {
  const { cacheService, user } = page();
  const { load, finish } = slowLoad();
  const loaded = cacheService.getInitialData('images', load, []);
  await expect.poll(() => load).toHaveBeenCalled();
  // The list was requested before this change and may lack it. A copy dated by what is known at
  // the end of the load would bear 13:00 and wrongly pass as current.
  user.dates = { images: LATER };
  finish(['old']);
  await loaded;
  expect(await cacheService.getFromCache('images')).toBeNull();
});

test('a change that was on its way during a load makes the copy old, though it was sent before', async () => {
  const { cacheService, user } = page();
  vi.setSystemTime(LATER);
  await cacheService.getInitialData('images', async () => ['without it'], []);
  expect(await cacheService.getFromCache('images')).toEqual(['without it']);
  // The change was made one second before the load at 13:00, but the page hears of it afterwards.
  // If the copy were dated 13:00, this earlier date would not outdate it and the change would stay
  // hidden.
  user.dates = { images: '2024-01-05T12:59:59.000Z' };
  expect(await cacheService.getFromCache('images')).toBeNull();
});

test('a change of which the page learns while a large list is written stays a change', async () => {
  const { cacheService, storageService, user } = page();
  // Replaces one write to the database with a change of the dates, which puts the news exactly in
  // the middle of storing. The older date of the copy must not overwrite it afterwards.
  vi.spyOn(storageService, 'setLargeItem').mockImplementationOnce(async () => {
    user.dates = { allProtocols: LATER };
  });
  await cacheService.getInitialData('allProtocols', async () => ['old'], []);
  expect(user.dates.allProtocols).toBe(LATER);
});

test('a late load leaves what the user changed meanwhile', async () => {
  const { cacheService } = page();
  const { load, finish } = slowLoad();
  const loaded = cacheService.getInitialData('images', load, []);
  await expect.poll(() => load).toHaveBeenCalled();
  // The user's change is stored while the load is still running. The answer ['old'] was asked for
  // before it, so storing that answer would lose 'new'.
  await cacheService.addToCache('images', ['old', 'new']);
  finish(['old']);
  await loaded;
  expect(await cacheService.getFromCache('images')).toEqual(['old', 'new']);
});

// The expected date is noon unless a record bears a later one. In the last case the first record
// has no date, so the later date behind it doesn't count.
test.each([
  ['records of the past', [{ dateUpdated: '2020-01-01T00:00:00Z' }], NOON],
  ['a record of the future', { dateUpdated: LATER }, LATER],
  ['a list with one', [{ dateUpdated: '2020-01-01T00:00:00Z' }, { dateUpdated: LATER }], LATER],
  ['a list that ends at a record without a date', [{}, { dateUpdated: LATER }], NOON],
])('the copy of %s is as new as it can be', async (_case, value, date) => {
  const { cacheService, user } = page();
  expect((await cacheService.addToCache('images', value)).toISOString()).toBe(date);
  // The same date goes into `user.dates`, so the new copy isn't outdated by the page's own write.
  expect(user.dates.images).toBe(date);
});

test.each(['{"broken', 'null', '{"images":[]}'])('a copy that is no list (%s) counts as missing', async (text) => {
  storage.setItem('u1images', text);
  // Dates the copy after the server's noon, so by its date it would be current. Its content alone
  // must make it count as missing.
  storage.setItem('u1images_dateUpdated', JSON.stringify(LATER));
  const { cacheService, user } = page();
  user.dates = { images: NOON };
  expect(await cacheService.getInitialData('images', async () => ['loaded'], [])).toEqual(['loaded']);
});

test('a full storage keeps no old value for a new one, is reported once, and stops nobody', async () => {
  const { cacheService, storageService } = page();
  await cacheService.addToCache('images', ['old']);
  storage.room = 0;
  // The new list doesn't fit, and the old one must go as well. Even a read that ignores validity
  // finds nothing afterwards.
  await cacheService.addToCache('images', ['new']);
  storageService.setItem('x', 'y');
  expect(await cacheService.getFromCache('images', true)).toBeNull();
  // Two writes failed, 'images' and 'x', but one report is enough.
  expect(reportError).toHaveBeenCalledTimes(1);
  expect(await cacheService.getInitialData('images', async () => ['loaded'], [])).toEqual(['loaded']);
});

test('copies of what the service has give way to a draft, the largest first, and to no other copy', async () => {
  const { cacheService, storageService } = page();
  await cacheService.addToCache('images', ['a'.repeat(500)]);
  await cacheService.addToCache('profile', ['a'.repeat(100)]);
  storage.room = 700;
  // Copies of about 500 and 100 characters leave no place for 300 more within 700. As a copy,
  // 'shares' may not push out the others, so it isn't stored.
  await cacheService.addToCache('shares', ['a'.repeat(300)]);
  // 16 characters repeated 20 times make 320. Removing 'images' frees enough for them, so
  // 'profile' can stay. Starting with the smallest copy would have cost both.
  const draft = 'My chest hurts. '.repeat(20);
  storageService.own(ownedKeys.messageDraft, '_t1').write(draft);
  expect(page().storageService.own(ownedKeys.messageDraft, '_t1').read()).toBe(draft);
  expect(['images', 'profile', 'shares'].map((key) => storageService.getItem(key) !== null)).toEqual([
    false,
    true,
    false,
  ]);
});

test('years of doses come back from the database, and only the list that has changed is written again', async () => {
  const doses = (count: number) => Array.from({ length: count }, (_, dose) => ({ dose }));
  const [first, second] = [
    { name: 'a', doses: doses(2000) },
    { name: 'b', doses: doses(1000) },
  ];
  const { cacheService } = page();
  await cacheService.addToCache('allProtocols', [first, second]);
  expect(await page().cacheService.getFromCache('allProtocols')).toEqual([first, second]);

  // Spies from here on, so the puts of the first store aren't counted.
  const put = vi.spyOn(IDBObjectStore.prototype, 'put');
  // A new object with one more dose, while `first` is passed again unchanged and must cause no put
  // of its own.
  const changed = { ...second, doses: [...second.doses, { dose: 1000 }] };
  await cacheService.addToCache('allProtocols', [first, changed]);
  expect(put).toHaveBeenCalledTimes(2);
  expect(await page().cacheService.getFromCache('allProtocols')).toEqual([first, changed]);
  // Storing a shorter list must also drop the second entry for later pages, as the last line
  // checks.
  await cacheService.addToCache('allProtocols', [first]);
  const other = page({ userId: 'u2' });
  // Ignores validity, so null means that the other user finds no copy at all, not merely an
  // outdated one.
  expect(await other.cacheService.getFromCache('allProtocols', true)).toBeNull();
  expect(await page().cacheService.getFromCache('allProtocols')).toEqual([first]);
});

test('a page that closes while a large value is written leaves nothing old that passes for new', async () => {
  await page().cacheService.addToCache('allProtocols', ['old'], new Date(0));
  const { cacheService } = page();
  // Isn't awaited yet, so that another page can read in the middle of the write. At that point it
  // must get null rather than ['old'], which it would take for current.
  const written = cacheService.addToCache('allProtocols', ['new']);
  expect(await page().cacheService.getFromCache('allProtocols')).toBeNull();
  await written;
  expect(await page().cacheService.getFromCache('allProtocols')).toEqual(['new']);
});

test('a draft belongs to its author, and goes when somebody else signs in', () => {
  const draftOf = (userId: string) => page({ userId }).storageService.own(ownedKeys.messageDraft, '_t1');
  draftOf('u1').write('My chest hurts');
  // The key has no user id in front, unlike 'u1images', and the text is stored as it is. The owner
  // therefore has to be recorded apart from both.
  expect(storage.getItem('newMessageDaft_t1')).toBe('My chest hurts');
  expect(draftOf('u1').read()).toBe('My chest hurts');
  expect(draftOf('u2').read()).toBeUndefined();
  page({ userId: 'u1' }).storageService.forgetOthers();
  // The draft takes two entries. Its author's own call keeps both, and the other user's call
  // removes both.
  expect(storage.length).toBe(2);
  page({ userId: 'u2' }).storageService.forgetOthers();
  expect(storage.length).toBe(0);
});

test('a draft of an earlier version goes to whoever starts first, and to nobody after them', () => {
  // Written straight to the storage, so it has no owner.
  storage.setItem('newMessageDaft', 'My chest hurts');
  storage.setItem('u1images', '[]');
  const draftOf = (userId: string) => {
    const { storageService } = page({ userId });
    storageService.forgetOthers();
    return storageService.own(ownedKeys.messageDraft).read();
  };
  // The order matters. The first call makes the draft u1's, the second removes it because it
  // belongs to somebody else, and so the third finds nothing, although u1 had owned it.
  expect([draftOf('u1'), draftOf('u2'), draftOf('u1')]).toEqual(['My chest hurts', undefined, undefined]);
  // Isn't one of the `ownedKeys`, so `forgetOthers` leaves it alone even when u2 calls it.
  expect(storage.getItem('u1images')).toBe('[]');
});

test('the link of a share leaves nothing in the database', async () => {
  const { cacheService, user } = page({ userId: 'share' });
  user.isShare = true;
  await cacheService.addToCache('allProtocols', ['theirs']);
  // Reading is barred during a share as well. Without this switch back, the result would be null
  // even if the list had been stored.
  user.isShare = false;
  expect(await cacheService.getFromCache('allProtocols', true)).toBeNull();
});

test('the end of an account empties the database of its user alone', async () => {
  for (const userId of ['u1', 'u2']) await page({ userId }).cacheService.addToCache('allProtocols', [userId]);
  // `forgetLastUser` takes no argument, so this entry tells it whose data to remove.
  stored.vemo.write({ id: 'u1', dates: {} });
  await forgetLastUser();
  const read = (userId: string) => page({ userId }).cacheService.getFromCache('allProtocols', true);
  expect([await read('u1'), await read('u2')]).toEqual([null, ['u2']]);
});

test('the end of an account takes along what makes this device known to its sign-in, and an invitation', async () => {
  storage.setItem('CognitoIdentityServiceProvider.patients.ann@example.com.deviceKey', 'k');
  storage.setItem('CognitoIdentityServiceProvider.patients.ben@example.com.deviceKey', 'k');
  stored.vemo.write({ id: 'u1', dates: {} });
  stored.vemoIsSocialUser.write(false);
  // The capital letter is deliberate: the device key above has the address in small letters and
  // must still be found.
  stored.registrationEmail.write('Ann@example.com');
  stored.familyInvitationCode.write('c1');
  await forgetLastUser();
  // Lists the whole storage, so this also proves that the entries written through `stored` are
  // gone. The other person's device key stays.
  expect([...Array(storage.length)].map((_, index) => storage.key(index))).toEqual([
    'CognitoIdentityServiceProvider.patients.ben@example.com.deviceKey',
  ]);
});

test('scripts get small collections at once and large ones as promises', async () => {
  const services = page();
  const cache = publicCacheService(services.cacheService);
  // Compared without `await`: a promise would not equal this date.
  expect(cache.addToCache('images', { a: 1 })).toEqual(new Date(NOON));
  cache.updateCache('images', { b: 2 });
  expect(cache.getFromCache('images')).toEqual({ a: 1, b: 2 });
  expect(cache.isObjectValid('images')).toBe(true);
  // A script that must know when a large list is written uses this method, since `addToCache`
  // returns before the database is done.
  await cache.addToCacheAsync('allProtocols', ['p']);
  expect(await cache.getFromCache('allProtocols')).toEqual(['p']);
  const items = publicStorageService(services.storageService);
  // Without `large`, the same key gives the mark 'true' from the browser's storage instead of the
  // list.
  expect([items.getItem('allProtocols'), await items.getItem('allProtocols', true)]).toEqual(['true', ['p']]);
  // `publicStorageService` doesn't define this method, so it has to come through from the service
  // itself.
  expect(items.formatStorageKey('x')).toBe('u1x');
});
