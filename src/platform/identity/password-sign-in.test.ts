// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startIdentity } from './identity-fixture';
import { signIn } from './password-sign-in';
import type { CognitoUser } from './user-pool-client';

const ann = 'ann@example.org';
/**
 * One fixture serves all tests of the file; the account in it is made anew for each test.
 */
let local: Awaited<ReturnType<typeof startIdentity>>;

beforeAll(async () => {
  local = await startIdentity();
});
beforeEach(() => {
  localStorage.clear();
  local.identity.createUser({ email: ann, password: 'Passw0rd' });
  // Without this step, the pool would refuse the password with `UserNotConfirmedException`.
  local.identity.confirm(ann);
});
afterEach(() => {
  // Brings back the real `fetch`, or the tests after the offline one would have no connection
  // either.
  vi.unstubAllGlobals();
  local.identity.removeUser(ann);
});
afterAll(() => local.stop());

test('a password gives a token of the account, and no token stays on the device', async () => {
  const { service } = await local.openPage();
  const result = await service.loginCognitoUser(ann, 'Passw0rd');

  const token = result.success ? result.token : '';
  expect(local.identity.userOfToken(token)?.username).toBe(ann);
  // The spread copies the stored entries into a plain object. An entry counts as a token if the
  // fixture finds a user for it.
  const kept = Object.values({ ...localStorage });
  expect(kept.filter((text) => local.identity.userOfToken(text))).toEqual([]);
});

test.each([
  ['a wrong password', ann, 'Passw0rt', 'NotAuthorizedException'],
  ['an unknown address', 'who@example.org', 'Passw0rd', 'UserNotFoundException'],
  ['an address that was never confirmed', 'new@example.org', 'Passw0rd', 'UserNotConfirmedException'],
])('%s is refused', async (_case, email, password, code) => {
  const { service } = await local.openPage();
  // Signs up but doesn't confirm, which is the state that this case needs.
  if (email === 'new@example.org') await service.signUpCognitoUser(email, password);
  await expect(service.loginCognitoUser(email, password)).rejects.toMatchObject({ code });
});

test('without a connection the page is told so', async () => {
  const { service } = await local.openPage();
  // Browsers reject `fetch` with a `TypeError` if there is no connection.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  const offline = { code: 'NetworkingError' };

  await expect(service.loginCognitoUser(ann, 'Passw0rd')).rejects.toMatchObject(offline);
  await expect(service.getCredentials('google', 'token')).rejects.toMatchObject(offline);
  await expect(service.prepareSecurityKeyForAnonymous({ id: 7 })).rejects.toMatchObject(offline);
});

test('a forgotten password is replaced with the code that was sent', async () => {
  const { service } = await local.openPage();
  await service.forgotPassword(ann);
  const code = local.identity.codesFor(ann).at(-1)!;

  // A wrong code must not use up the right one, which has to work in the next step.
  await expect(service.resetPassword(ann, 'wrong', 'N3wPassword')).rejects.toMatchObject({
    code: 'CodeMismatchException',
  });
  await service.resetPassword(ann, code, 'N3wPassword');
  // The old password must stop working, not merely be joined by the new one.
  await expect(service.loginCognitoUser(ann, 'Passw0rd')).rejects.toMatchObject({ code: 'NotAuthorizedException' });
  expect(await service.loginCognitoUser(ann, 'N3wPassword')).toMatchObject({ success: true });
});

test("an edition's users are kept apart by its tenant id", async () => {
  const { service } = await local.openPage('production', 'clinic');
  await service.signUpCognitoUser(ann, 'Other0ne');
  const user = local.identity.user(`clinic_${ann}`);
  expect(user.attributes).toMatchObject({ email: ann, 'custom:tenant_id': 'clinic' });

  local.identity.confirm(user.username);
  // This password belongs only to the tenant's account, so success proves that the prefixed name
  // was used.
  expect(await service.loginCognitoUser(ann, 'Other0ne')).toMatchObject({ success: true });
});

test.each(['newPasswordRequired', 'mfaSetup', 'selectMFAType', 'customChallenge'])(
  'a sign-in that ends in "%s" fails instead of waiting for ever',
  async (step) => {
    const user = {
      // Calls the callback named by the step at once. If `signIn` didn't pass one, nothing would
      // be called and the promise would stay pending.
      authenticateUser: (_details: unknown, callbacks: Record<string, () => void>) => callbacks[step]?.(),
    };
    await expect(signIn(user as unknown as CognitoUser, ann, 'Passw0rd')).rejects.toMatchObject({ code: step });
  },
);
