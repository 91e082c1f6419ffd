// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import { fakeServices } from '../fake-services';
import { AppInfo } from './app-info';
import { User } from './user';
import type { UserData } from './user-data';

const trackError = vi.fn();
const getJSON = vi.fn();
const keys = { id: 'i', vemoraUserId: '7', privateKey: 'secret', publicKey: 'p' };

const makeUser = () =>
  new User(
    fakeServices({
      nativeShell: { isPresent: false },
      site: { root: 'https://app.example' },
      requests: { getJSON },
      reports: { trackError },
    }),
    // As the store does: a record of somebody else is none.
    { read: (userId) => (userId === undefined || String(userId) === '7' ? keys : null), clear: vi.fn() },
  );

beforeEach(() => {
  vi.clearAllMocks();
  localStorage.clear();
  Object.assign(config, { specialUserData: null, samlVemoData: undefined, featureFlags: {} });
  getJSON.mockResolvedValue({ id: 'fresh', dates: { images: '2024-01-05' } });
});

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
  expect([user.id, localStorage.refreshData]).toEqual([id, undefined]);
  expect(user.dates).toEqual(expect.any(Object));
  expect(getJSON.mock.calls.map(([url]) => url.replace(/\/user-data\?tzOffset=-?\d+$/, ''))).toEqual(asked);
});

test.each<[string, () => void, string]>([
  ['the same user', () => getJSON.mockResolvedValue({ id: 7 }), 'handed on'],
  ['somebody else', () => getJSON.mockResolvedValue({ id: '8' }), 'held back'],
  ['nobody at first', () => getJSON.mockResolvedValue({ id: '7' }).mockRejectedValueOnce(new Error()), 'handed on'],
  ['nobody', () => getJSON.mockRejectedValue(new Error()), 'refused'],
])('when the service names %s, answers for the known user are %s', async (_whom, answer, expected) => {
  localStorage.vemo = '{"id":"7"}';
  answer();
  const user = makeUser();
  user.start();
  user.getRefreshPromise().catch(() => {});
  const later = new Promise((resolve) => setTimeout(resolve, 20, 'held back'));
  const outcome = user.recognized().then(
    () => 'handed on',
    () => 'refused',
  );
  expect(await Promise.race([outcome, later])).toBe(expected);
});

test('what was sent does not pass for lost when only the question for the user failed', async () => {
  localStorage.vemo = '{"id":"7"}';
  getJSON.mockResolvedValueOnce({ id: '7' }).mockRejectedValue(new Error());
  const user = makeUser();
  user.start();
  await user.getRefreshPromise();
  user.getRefreshPromise().catch(() => {});
  await user.recognized();
});

test('fresh data is there for the next start, without private keys', async () => {
  const appInfo = { versions: { conditions: '5' } };
  getJSON.mockResolvedValue({ id: '7', appInfo, newSecurityKey: keys, loginInfo: { deliveredPrivateKey: keys } });
  const user = makeUser();
  user.start();
  await user.configPromise;
  expect(JSON.parse(localStorage.vemo)).toEqual({ id: '7', appInfo, loginInfo: {} });
  expect(new AppInfo(fakeServices({})).getVersion('conditions')).toBe('5');
  expect(user.newSecurityKey).toBeUndefined();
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
  user.start({ id: '7' });
  expect([user.checkUserKeys(), user.getUserPrivateKey()]).toEqual([true, 'secret']);
});

test("the user's own flags lie over those of the page", async () => {
  config.featureFlags = { rating: true, limit: 5 };
  getJSON.mockResolvedValue({ id: '7', customData: { featureFlags: { limit: 0 } } });
  const user = makeUser();
  user.start();
  expect(await Promise.all(['rating', 'limit', 'other'].map((name) => user.getFeatureFlag(name)))).toEqual([
    true,
    0,
    undefined,
  ]);
});

test.each([
  ['false', true],
  ['true', false],
  [undefined, false],
])('vemoIsSocialUser %s means anonymous: %s', (stored, isAnonymous) => {
  if (stored) localStorage.vemoIsSocialUser = stored;
  expect(makeUser().isAnonymous).toBe(isAnonymous);
});
