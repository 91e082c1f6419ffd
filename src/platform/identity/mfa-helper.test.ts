// @vitest-environment happy-dom
import 'fake-indexeddb/auto';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { authenticatorCode } from '../../../service/identity';
import { startIdentity } from './identity-fixture';
import { MfaHelper } from './mfa-helper';

/**
 * Tests the settings for second factors together with the sign-ins that they affect, against a
 * local identity service. Each test opens an account of its own, switches a factor on through
 * `MfaHelper`, and then signs in again to see whether a code is demanded. The accounts stay in the
 * service between tests, so each needs another e-mail address. Local storage decides whether the
 * browser counts as a remembered device.
 */
const password = 'Passw0rd';
const incorrectCode = { code: 'vemora_login_error', message: 'Incorrect code' };
let local: Awaited<ReturnType<typeof startIdentity>>;

beforeAll(async () => {
  local = await startIdentity();
});
beforeEach(() => localStorage.clear());
afterAll(() => local.stop());

/** Signs in to a new account, and returns the helper that changes its second factors. */
async function openSettings(email: string) {
  local.identity.createUser({ email, password });
  local.identity.confirm(email);
  const { page, service, reports } = await local.openPage();
  const helper = new MfaHelper(service, page);
  // The settings belong to a signed-in user, so this has to come before the other calls of the
  // helper.
  await helper.authenticateUser(email, password);
  return { helper, service, reports };
}

test('an authenticator app guards the account, except on a remembered device', async () => {
  const email = 'app@example.org';
  const { helper, service, reports } = await openSettings(email);

  await helper.enableSoftwareTokenMfa();
  // Computed anew for each use, because the codes of an authenticator app change with time.
  const code = () => authenticatorCode(helper.getSecretCode());
  await expect(helper.verifySoftwareTokenMfa('000000', true)).rejects.toMatchObject(incorrectCode);
  expect(reports).toHaveLength(1);
  // The wrong code must not have switched the factor on.
  expect((await helper.getMfaSetting()).PreferredMfaSetting).toBeUndefined();
  // With `true` this device is remembered, so the login below succeeds with the password alone.
  await helper.verifySoftwareTokenMfa(code(), true);
  expect(await service.loginCognitoUser(email, password)).toMatchObject({ success: true });

  // Keeps what marks this device as remembered. Once the storage is cleared, the same browser
  // counts as a new device.
  const remembered = { ...localStorage };
  localStorage.clear();
  const login = await service.loginCognitoUser(email, password);
  // Also narrows the type: `mfaType` and `cognitoUser` are read below from a login that isn't
  // complete.
  if (login.success) throw new Error('A new device must ask for a code');
  expect(login.mfaType).toBe('SOFTWARE_TOKEN_MFA');
  await expect(service.checkLoginCode(login.cognitoUser, '000000', login.mfaType)).rejects.toMatchObject(incorrectCode);
  // Uses the same `cognitoUser` as the wrong attempt, so one wrong code doesn't end the login.
  const token = await service.checkLoginCode(login.cognitoUser, code(), login.mfaType);
  expect(local.identity.userOfToken(token)?.username).toBe(email);

  await helper.revokeDevices();
  expect((await helper.fetchDevices()).Devices).toEqual([]);
  // Puts the old device's data back. A code is demanded all the same, because the device has been
  // revoked in the service.
  Object.assign(localStorage, remembered);
  expect(await helper.authenticateUser(email, password)).toMatchObject({ mfaCodeRequired: true });
});

test('a text message guards the account once its number is confirmed', async () => {
  const email = 'phone@example.org';
  const { helper } = await openSettings(email);
  const newestCode = () => local.identity.codesFor(email).at(-1)!;
  expect(await helper.checkUserPhone()).toEqual({ phoneNumber: undefined, phoneNumberVerified: false });

  await helper.addUserPhone('+359888123456');
  const first = newestCode();
  await helper.resendCode();
  expect(await helper.checkUserPhone()).toEqual({ phoneNumber: '+359888123456', phoneNumberVerified: false });
  // The resent code has replaced the first one.
  await expect(helper.verifySmsMfa(first, false)).rejects.toMatchObject(incorrectCode);
  await helper.verifySmsMfa(newestCode(), false);
  expect(await helper.checkUserPhone()).toMatchObject({ phoneNumberVerified: true });

  await helper.authenticateUser(email, password);
  // The sign-in above has sent this code. The next sign-in sends another, which makes this one
  // outdated.
  const outdated = newestCode();
  expect(await helper.authenticateUser(email, password)).toEqual({
    success: false,
    mfaCodeRequired: true,
    mfaType: 'SMS_MFA',
    codeDeliveryDetails: { CODE_DELIVERY_DESTINATION: '+********3456' },
  });
  await expect(helper.sendMfaCode(outdated, 'SMS_MFA')).rejects.toMatchObject(incorrectCode);
  // Two attempts to get another text message fail, so the code that has already arrived is still valid.
  await expect(helper.authenticateUser(email, 'Wr0ngPassword')).rejects.toMatchObject({
    code: 'NotAuthorizedException',
  });
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  await expect(helper.authenticateUser(email, password)).rejects.toMatchObject({ code: 'NetworkingError' });
  // Has to come before the next step, which needs the network to check the code.
  vi.unstubAllGlobals();
  // Completes the last sign-in that asked for a code; the two failed attempts must not have
  // displaced it.
  expect(await helper.sendMfaCode(newestCode(), 'SMS_MFA')).toEqual({ success: true });

  await helper.setSmsMfa(false);
  expect(await helper.authenticateUser(email, password)).toEqual({ success: true });
});
