// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import { fakeServices } from '../fake-services';
import { AppInfo } from './app-info';
import { User } from './user';
import type { UserData } from './user-data';

/**
 * Shared by the tests, so `beforeEach` clears its calls before each of them.
 */
const trackError = vi.fn();
const getJSON = vi.fn();
/**
 * The fake store below returns these keys for user 7 and also when no id is given. The call
 * without an id is how `isReplaced` notices that the device holds somebody's keys, though not this
 * user's.
 */
const keys = { id: 'i', vemoraUserId: '7', privateKey: 'secret', publicKey: 'p' };

const startAnew = vi.fn();

/**
 * By default the page runs as in a browser, where stored data doesn't prove whose session it is.
 * `start` therefore asks the service at once, even if it finds a stored user.
 */
const makeUser = (isNativeShell = false) =>
  new User(
    fakeServices({
      page: { isNativeShell },
      site: { root: 'https://app.example' },
      requests: { getJSON },
      reports: { trackError },
      userStart: { startAnew },
    }),
    // Like the real store, this one returns null for the id of another user.
    { read: (userId) => (userId === undefined || String(userId) === '7' ? keys : null), clear: vi.fn() },
  );

beforeEach(() => {
  vi.clearAllMocks();
  localStorage.clear();
  // The tests share one `config` object and change it, so what they set would otherwise reach the
  // next test.
  Object.assign(config, { specialUserData: null, samlVemoData: undefined, featureFlags: {} });
  // Clearing the mocks forgets their calls but not their lasting replies. Without this line, a
  // test would inherit the reply of the one before it.
  getJSON.mockResolvedValue({ id: 'fresh', dates: { images: '2024-01-05' } });
});

// Each row gives the stored texts, the page's data, the expected id and the sites that are asked.
// Page data with an id confirms the user, so `{ id: '9' }` causes no request. `{ dates: {} }`
// names nobody, so the data is loaded from `location.origin` instead of the site's root.
test.each<[string, Record<string, string>, Partial<UserData> | undefined, string, string[]]>([
  ['stored data', { vemo: '{"id":"7"}' }, undefined, '7', ['https://app.example']],
  ['a wish for fresh data', { vemo: '{"id":"7"}', refreshData: 'true' }, undefined, 'fresh', ['https://app.example']],
  ['nothing', {}, undefined, 'fresh', ['https://app.example']],
  ['broken data', { vemo: '{"id' }, undefined, 'fresh', ['https://app.example']],
  ['data of another version', { vemo: '{"id":"7","dates":null}' }, undefined, '7', ['https://app.example']],
  ["the site's own data", { vemo: '{"id":"7"}' }, { id: '9' }, '9', []],
  ['a page for somebody unnamed', { vemo: '{"id":"7"}' }, { dates: {} }, 'fresh', [location.origin]],
])('a page that starts with %s', async (_with, stored, ofPage, id, asked) => {
  Object.assign(localStorage, stored);
  const user = makeUser();
  user.start(ofPage);
  await user.configPromise;
  // `start` takes `refreshData` out of the storage, so the wish holds for one start only.
  expect([user.id, localStorage.refreshData]).toEqual([id, undefined]);
  // Matters for the row with `"dates":null`: `apply` replaces null by an empty object.
  expect(user.dates).toEqual(expect.any(Object));
  // The time offset depends on the machine that runs the test, so it is cut off before the
  // comparison.
  expect(getJSON.mock.calls.map(([url]) => url.replace(/\/user-data\?tzOffset=-?\d+$/, ''))).toEqual(asked);
});

test('fresh data is there for the next start, without private keys', async () => {
  const appInfo = { versions: { conditions: '5' } };
  getJSON.mockResolvedValue({ id: '7', appInfo, newSecurityKey: keys, loginInfo: { deliveredPrivateKey: keys } });
  const user = makeUser();
  user.start();
  await user.configPromise;
  // `loginInfo` itself stays and only loses its key, hence the empty object.
  expect(JSON.parse(localStorage.vemo)).toEqual({ id: '7', appInfo, loginInfo: {} });
  expect(new AppInfo(fakeServices({})).getVersion('conditions')).toBe('5');
  expect(user.newSecurityKey).toBeUndefined();
});

test("nothing is done in the user's name before the service has named them, and it is asked once", async () => {
  localStorage.vemo = '{"id":"7"}';
  // Holds the reply back, so that the test can look at the time between the start and the answer.
  let reply!: (data: object) => void;
  getJSON.mockReturnValue(new Promise((resolve) => (reply = resolve)));
  const user = makeUser();
  user.start();
  const confirmed = vi.fn();
  void user.recognized().then(confirmed);
  // Gets the request that `start` has already sent, which is why the count at the end is 1.
  const news = user.getRefreshPromise();
  // A timer runs after the promise callbacks that are already waiting, so a confirmation that came
  // too early would show by now.
  await new Promise((resolve) => setTimeout(resolve));
  expect(confirmed).not.toHaveBeenCalled();
  // The id comes as a number here and is stored as a text. Both are compared as texts, so this is
  // the same user.
  reply({ id: 7 });
  expect(await news).toEqual({ id: 7 });
  await user.recognized();
  expect([confirmed.mock.calls.length, getJSON.mock.calls.length]).toEqual([1, 1]);
});

test("somebody else's session confirms nobody: the page starts anew, with their data", async () => {
  localStorage.vemo = '{"id":"7"}';
  getJSON.mockResolvedValue({ id: '8' });
  const user = makeUser();
  user.start();
  // Passed for success and for failure, so no call means that both promises are still pending.
  const late = vi.fn();
  void user.recognized().then(late, late);
  void user.getRefreshPromise().then(late, late);
  await new Promise((resolve) => setTimeout(resolve));
  expect([startAnew.mock.calls.length, late.mock.calls.length]).toEqual([1, 0]);
  // The stored data stays: a sign-in in another window may have written it after this reply was sent.
  expect(JSON.parse(localStorage.vemo).id).toBe('7');
});

test('who was confirmed does nothing more once somebody else has signed in, though a call keeps the page open', async () => {
  const user = makeUser();
  // An id from the page confirms the user without a request.
  user.start({ id: '7' });
  await user.recognized();
  // Simulates that another user has signed in on this device.
  user.id = '6';
  // The store has no key for user 6 but does hold one, so `isReplaced` is true and `recognized`
  // rejects.
  await expect(user.recognized()).rejects.toMatchObject({ status: 401 });
  // A reader of shared records needs no key of their own, so the check for a replaced user is
  // skipped.
  user.isShare = true;
  await user.recognized();
});

test('without an answer the service is asked again at the next need, and who was confirmed stays so', async () => {
  localStorage.vemo = '{"id":"7"}';
  getJSON.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({ id: '7' });
  const user = makeUser();
  user.start();
  await expect(user.recognized()).rejects.toThrow('offline');
  // The failed confirmation was dropped, so this call sends a second request, which succeeds.
  await user.recognized();
  getJSON.mockRejectedValue(new Error('offline'));
  // This first call still returns the failed request of the start. The call after it sends a new
  // one, which fails as well, but a confirmed user stays confirmed.
  await expect(user.getRefreshPromise()).rejects.toThrow('offline');
  await user.getRefreshPromise().catch(() => {});
  await user.recognized();
});

test('a share leaves nothing on the device', async () => {
  getJSON.mockResolvedValue({ id: '7', isShare: true });
  const user = makeUser();
  user.start();
  await user.configPromise;
  expect(localStorage.vemo).toBeUndefined();
});

test("another user's key is missing, and only the user's id is reported", () => {
  config.samlVemoData = 'from the partner';
  const user = makeUser();
  user.start({ id: '8' });
  expect([user.checkUserKeys(), user.getUserPrivateKey()]).toEqual([false, undefined]);
  expect(trackError.mock.calls).toEqual([['checkUserKeys false: userId=8']]);
  expect(localStorage.samlVemoData).toBe('from the partner');
  // Starting the same object again replaces the id, and the key is looked up by the new one.
  user.start({ id: '7' });
  expect([user.checkUserKeys(), user.getUserPrivateKey()]).toEqual([true, 'secret']);
});

test("the user's own flags lie over those of the page", async () => {
  config.featureFlags = { rating: true, limit: 5 };
  getJSON.mockResolvedValue({ id: '7', customData: { featureFlags: { limit: 0 } } });
  const user = makeUser();
  user.start();
  // The flags are read without waiting for the start, because `getFeatureFlag` waits for the user
  // data itself. The user's 0 wins over the page's 5, so a falsy flag still counts as set.
  expect(await Promise.all(['rating', 'limit', 'other'].map((name) => user.getFeatureFlag(name)))).toEqual([
    true,
    0,
    undefined,
  ]);
});

// Only a stored `false` means anonymous. A missing value doesn't.
test.each([
  ['false', true],
  ['true', false],
  [undefined, false],
])('vemoIsSocialUser %s means anonymous: %s', (stored, isAnonymous) => {
  // Must come before `makeUser`, because `isAnonymous` is read once, when the object is created.
  if (stored) localStorage.vemoIsSocialUser = stored;
  expect(makeUser().isAnonymous).toBe(isAnonymous);
});
