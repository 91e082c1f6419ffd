// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Environment } from '../../config';
import type { UserPrivateData } from '../private-key/private-key-store';
import { expectUpgrade } from './anonymous-upgrade';
import { startIdentity } from './identity-fixture';
import { KeyServer } from './key-server';

/**
 * Tests which private key a user ends up with after a sign-in, on an anonymous start, and when an
 * anonymous user gets an account; the last tests check what error reports may contain. One local
 * service, shared by the tests, answers the pages opened with `openPage`. It logs the names of
 * requests in `received` and the saved public keys in `publicKeys`, so a test can check the
 * traffic as well as the result. Opening a second page acts as a later start on the same device,
 * because local storage is kept unless a test clears it.
 */
const ann = 'ann@example.org';
/**
 * The `id` is left out because a record's id is the identity under which it is stored, which isn't
 * known here.
 */
const old: Omit<UserPrivateData, 'id'> = { vemoraUserId: '7', privateKey: 'old private', publicKey: 'old' };
const newSecurityKey = { privateKey: 'new private', publicKey: 'new' };
let local: Awaited<ReturnType<typeof startIdentity>>;
let token: string;

beforeAll(async () => {
  local = await startIdentity();
  token = local.identity.issueToken(local.identity.createUser({ email: ann, password: 'Passw0rd' }), 'id');
});
// Ann's account and token outlive this reset. The two arrays are emptied in place, so that the
// service and the tests go on sharing them.
beforeEach(() => {
  localStorage.clear();
  local.identity.keyTable.clear();
  local.received.length = 0;
  local.publicKeys.length = 0;
});
afterEach(() => vi.unstubAllGlobals());
afterAll(() => local.stop());

// The last two columns contain the private key that is used, or the code of the error.
test.each<[string, typeof old | undefined, string | undefined, string, string]>([
  ['that fits', old, 'old', 'old private', 'old private'],
  ['that the server lost', old, undefined, 'old private', 'old private'],
  ['of another user', { ...old, vemoraUserId: '8' }, 'old', '101', 'new private'],
  ['with another key', old, 'other', '102', 'new private'],
  ['that the key table lost', undefined, 'old', '104', '104'],
  ['for a new user', undefined, undefined, 'new private', 'new private'],
])('a record %s', async (_case, record, userPublicKey, inProduction, onLocalhost) => {
  // Runs one case from scratch. Both stores are cleared here too, because the function runs twice
  // per test and a copy kept by the first run would be used without looking at the key table.
  const outcomeIn = async (environment: Environment) => {
    localStorage.clear();
    local.identity.keyTable.clear();
    if (record) local.identity.saveKey(ann, record);
    const { service, privateKeys } = await local.openPage(environment);
    const userData = { id: 7, userPublicKey, newSecurityKey };
    try {
      const prepared = await service.prepareSecurityKeyForUser('amazon', token, userData);
      expect(privateKeys.read(7)).toEqual(prepared);
      // If no public key was sent, the server must already have the right one. For the record
      // "that the server lost", `userPublicKey` is undefined, so "old" must have been sent.
      expect(local.publicKeys.at(-1) ?? userPublicKey).toBe(prepared?.publicKey);
      return prepared?.privateKey;
    } catch (error) {
      // An error without an inner code is returned whole, so that an unexpected failure shows up
      // in the comparison below.
      return (error as { inner_code?: string }).inner_code ?? error;
    }
  };
  // Example: the record of user 8 doesn't fit user 7. In production this gives error 101; on
  // localhost it may be replaced, so the new pair is used. A missing record with a known public
  // key gives 104 in both, since that check comes before the question of replacing.
  expect(await outcomeIn('production')).toBe(inProduction);
  expect(await outcomeIn('localhost')).toBe(onLocalhost);
});

test('a delivered record is stored as it is, without a request', async () => {
  const { service, privateKeys } = await local.openPage();
  const deliveredPrivateKey = { ...old, id: 'elsewhere' };
  const userData = { id: 7, loginInfo: { deliveredPrivateKey } };

  // The missing token does no harm, because a delivered record is stored before any token is
  // needed. Its foreign id is kept as well.
  expect(await service.prepareSecurityKeyForUser('saml', null, userData)).toBeUndefined();
  expect(privateKeys.read()).toEqual(deliveredPrivateKey);
  expect(local.received).toEqual([]);
});

test('what only needs the token is asked for once, ahead; when that fails it is asked for again', async () => {
  local.identity.saveKey(ann, old);
  const userData = { id: 7, userPublicKey: 'old' };
  const { service } = await local.openPage();
  service.expectUser('amazon', token);
  // Waits until both requests have arrived, so that the next check can show that preparing the key
  // adds only `GetItem`.
  await expect.poll(() => local.received).toEqual(['GetId', 'GetCredentialsForIdentity']);
  expect((await service.prepareSecurityKeyForUser('amazon', token, userData))?.privateKey).toBe('old private');
  expect(local.received).toEqual(['GetId', 'GetCredentialsForIdentity', 'GetItem']);

  const { service: next } = await local.openPage();
  // Removes the copy that the first page stored. With it, the key would be found on the device and
  // the failed prefetch would never matter.
  localStorage.clear();
  // Only the next request fails, which is the first one of `expectUser`. `getCredentials` then
  // drops the failed prefetch and asks again.
  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('Failed to fetch'));
  next.expectUser('amazon', token);
  expect((await next.prepareSecurityKeyForUser('amazon', token, userData))?.privateKey).toBe('old private');
});

test.each([-24, 24])('a device whose clock is wrong by %d hours gets its record all the same', async (hours) => {
  local.identity.saveKey(ann, old);
  const { service } = await local.openPage();
  // The clock is wrong only while the first request is signed. The local service runs in the same process, and needs
  // the right time afterwards.
  const signing = vi.spyOn(Date.prototype, 'toISOString').mockImplementationOnce(() => {
    // Restored within the first call, so the date below and the second signature use the real
    // method. With `hours` = 24, the first signature is dated 86,400,000 ms ahead.
    signing.mockRestore();
    return new Date(Date.now() + hours * 3_600_000).toISOString();
  });
  const record = await service.prepareSecurityKeyForUser('amazon', token, { id: 7, userPublicKey: 'old' });
  expect(record?.privateKey).toBe('old private');
  // The first `GetItem` is refused for its signature. The second is signed with a time derived
  // from the expiry of the credentials, not from the device's clock.
  expect(local.received.filter((name) => name === 'GetItem')).toHaveLength(2);
});

test('a user without an account gets a record once; later starts ask nobody', async () => {
  const first = await (await local.openPage()).service.prepareSecurityKeyForAnonymous({ id: 9 });
  // The order matters: the private key is in the key table before the server learns the public
  // key. If `PutItem` fails, the server isn't left with a public key that has no private key.
  const requests = ['GetId', 'GetCredentialsForIdentity', 'GetItem', 'GET /api/v1/user-securitykey/', 'PutItem'];
  expect(local.received).toEqual([...requests, 'PUT /api/v1/user-securitykey/']);

  local.received.length = 0;
  const { service } = await local.openPage();
  // The public key has to match the stored copy, or the page would send it to the server again.
  const userData = { id: 9, userPublicKey: first.publicKey };
  expect(await service.prepareSecurityKeyForAnonymous(userData)).toEqual(first);
  expect(local.received).toEqual([]);
});

test('an anonymous user takes the key along into the new account', async () => {
  const { service, privateKeys } = await local.openPage();
  const anonymous = await service.prepareSecurityKeyForAnonymous({ id: 9 });
  const userData = {
    id: 9,
    userPublicKey: anonymous.publicKey,
    loginInfo: { provider: 'amazon', email: ann, anonymousUpdated: true },
  };

  // There is no sign-in token here, so the key can't be moved yet. The attempt fails with 103
  // instead of going on with the anonymous key.
  await expect(service.prepareSecurityKeyForAnonymous(userData)).rejects.toMatchObject({ inner_code: '103' });
  const moved = await service.prepareSecurityKeyForUser('amazon', token, userData);
  // Only the id changes: the same pair of keys is now stored under the identity of the account.
  expect(moved).toEqual({ ...anonymous, id: service.getIdentityId() });
  expect(moved?.id).not.toBe(anonymous.id);
  expect(privateKeys.read(9)).toEqual(moved);
  expect(Object.keys({ ...localStorage })).toEqual(['securityKey']);
});

test('an account that was given to another user than the anonymous one gets a key of its own', async () => {
  const { page, service, privateKeys } = await local.openPage();
  const anonymous = await service.prepareSecurityKeyForAnonymous({ id: 9 });
  const loginInfo = { provider: 'amazon', email: ann };
  // Marks the upgrade as expected beforehand, since this `loginInfo` has no `anonymousUpdated`
  // that would do so during the sign-in.
  expectUpgrade(page.stored, loginInfo);

  // The anonymous record belongs to user 9, but the sign-in led to user 7. So the upgrade is
  // cancelled and user 7 gets the new pair.
  await service.prepareSecurityKeyForUser('amazon', token, { id: 7, loginInfo, newSecurityKey });
  expect(privateKeys.read(7)?.privateKey).toBe(newSecurityKey.privateKey);
  const userData = { id: 9, userPublicKey: anonymous.publicKey };
  // The equal id shows that the device still knows its anonymous identity, through which user 9
  // gets the key back.
  expect(await service.prepareSecurityKeyForAnonymous(userData)).toEqual(anonymous);
});

// Without an anonymous record there is nothing to move, which gives 105. In the second case the
// account holds a record of user 7, so the conditional write of user 9's key is refused with 101.
test.each([
  ['the anonymous record is gone', undefined, '105'],
  ['the account has another key', old, '101'],
])('the key stays where it is when %s', async (_case, record, inner_code) => {
  const { service } = await local.openPage();
  if (record) {
    local.identity.saveKey(ann, record);
    await service.prepareSecurityKeyForAnonymous({ id: 9 });
  }
  const loginInfo = { provider: 'amazon', email: ann, anonymousUpdated: true };

  const upgrade = service.prepareSecurityKeyForUser('amazon', token, { id: 9, loginInfo });
  await expect(upgrade).rejects.toMatchObject({ code: 'privatekey_error', inner_code });
});

test('a refused token is a key error, reported without the token', async () => {
  const { service, reports } = await local.openPage();
  const refused = service.getCredentials('amazon', { accessToken: 'forged' });
  await expect(refused).rejects.toMatchObject({ code: 'privatekey_error', inner_code: 'invalid_token' });
  // The report names the provider as the identity pool knows it, ending with the id of the user
  // pool.
  expect(reports).toEqual([
    expect.stringMatching(/^AMAZON ERROR \(getCredentials\): .*, loginProviderName: .*_Patients$/),
  ]);
  expect(reports[0]).not.toContain('forged');
});

// A failed status may be reported with its text; `[null]` is the empty body of the GET request. A
// successful reply can contain a private key, so its text must stay out of the message even if it
// can't be parsed.
test.each([
  [500, 'out of order', /data: \[null\], response error: .*500 - out of order/],
  [200, 'SECRET {', /^(?!.*SECRET)/],
])('what a report may say of a failed key request: status %i', async (status, body, text) => {
  vi.stubGlobal('fetch', async () => new Response(body, { status }));
  await expect(new KeyServer('https://host.example', () => null).newKeyPair()).rejects.toThrow(text);
});
