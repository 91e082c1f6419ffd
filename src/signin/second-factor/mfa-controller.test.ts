/*
 * Runs `MfaController` from the password form onwards, with a fake identity helper, server and
 * navigation. `signIn` stores the requests of the settings, submits the password and waits for the
 * end. The entries passed to `navigate` collect in `shown`, from which a test takes the next view
 * model and goes on as the user would.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { MfaHelper } from '../../platform/identity/mfa-helper';
import { fakeSignInServices, type SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import { openTestPage } from '../test-page';
import type { ViewEntry } from '../views/define-view';
import type { MfaAuthenticatorKeyViewModel } from './authenticator/mfa-authenticator-key-view-model';
import type { MfaCodeViewModel } from './code/mfa-code-view-model';
import { MfaController } from './mfa-controller';

const mfaHelper = {
  devicesAtOnce: 60,
  authenticateUser: vi.fn<MfaHelper['authenticateUser']>(async () => ({ success: true })),
  enableSoftwareTokenMfa: vi.fn(async () => {}),
  getUserEmail: () => 'ann@example.com',
  getSecretCode: () => 'KEY',
  verifyToken: vi.fn(async () => {}),
  setSoftwareTokenMfa: vi.fn(async () => {}),
  rememberDevice: vi.fn(async () => {}),
  revokeDevices: vi.fn<MfaHelper['revokeDevices']>(),
};
const sendRequest = vi.fn<SignInServices['server']['sendRequest']>(async () => ({}) as never);
const showError = vi.fn();
const redirectToHome = vi.fn(async () => {});
const shown: ViewEntry[] = [];

async function signIn(requests: Record<string, object>): Promise<void> {
  // Has to happen before the controller is created, because its `setup` field takes the requests
  // during construction.
  for (const [key, request] of Object.entries(requests))
    localStorage.setItem(key, JSON.stringify({ ...request, date: Date.now() }));
  const services = fakeSignInServices({
    handOver: { redirectToHome },
    identity: { loadMfaHelper: async () => mfaHelper as unknown as MfaHelper },
    messages: { showError },
    nativeShell: { device: { majorVersion: 0, isTablet: false, browser: '' } },
    navigation: { navigate: (entry) => void shown.push(entry as unknown as ViewEntry) },
    server: { sendRequest: sendRequest as SignInServices['server']['sendRequest'] },
    visitor: { email: 'ann@example.com', name: 'Ann', getInitials: () => 'A' },
  });
  const viewModel = new MfaController(services).getMfaLoginViewModel();
  viewModel.password = 'Password1';
  viewModel.next();
  // The test of the devices checks its calls straight after `signIn`, so the whole submit has to
  // be over here.
  await expect.poll(() => viewModel.loading).toBe(false);
}

async function lastShown<Model extends object>(count: number): Promise<Model> {
  await expect.poll(() => shown).toHaveLength(count);
  return shown.at(-1)!.viewModel as Model;
}

beforeEach(() => {
  openTestPage();
  // Clears the recorded calls but keeps the default implementations of the mocks.
  vi.clearAllMocks();
  // Emptied in place, because `lastShown` counts the views from the start of each test.
  shown.length = 0;
});
afterEach(() => vi.unstubAllGlobals());

test('after a lost connection the same code goes on with what is left', async () => {
  await signIn({ softwareTokenMfa: { checked: true } });
  (await lastShown<MfaAuthenticatorKeyViewModel>(1)).next();
  const viewModel = await lastShown<MfaCodeViewModel>(2);
  const lost = () => Promise.reject(new SignInError('NetworkingError'));
  mfaHelper.setSoftwareTokenMfa.mockImplementationOnce(lost);
  sendRequest.mockImplementationOnce(lost);
  viewModel.code = '123456';
  // The first press verifies the code and fails at `setSoftwareTokenMfa`. The second goes on from
  // there, remembers the device and fails at `sendRequest`. The third only repeats that request
  // and succeeds, so the number of errors stays at 2 and the done view opens as the third one.
  for (const failures of [1, 2, 2]) {
    viewModel.next();
    await expect.poll(() => viewModel.loading).toBe(false);
    expect(showError).toHaveBeenCalledTimes(failures);
  }
  await lastShown(3);
  expect(mfaHelper.verifyToken).toHaveBeenCalledOnce();
  expect(mfaHelper.rememberDevice).toHaveBeenCalledOnce();
  const body = { type: 'softwareTokenMfa', isChecked: true, shouldRememberDevice: true };
  expect(sendRequest).toHaveBeenLastCalledWith('updateMfaStatus', 'POST', body);
});

test('all devices are forgotten, however many there are, and nothing else changes', async () => {
  // The first answer holds 60 entries, as many as `devicesAtOnce`, so more devices may be left and
  // the call is repeated. The second holds one entry and ends the loop.
  mfaHelper.revokeDevices.mockResolvedValueOnce(Array(60).fill('')).mockResolvedValueOnce(['']);
  // Both requests are stored, but forgetting the devices takes precedence, so the authenticator
  // app isn't set up and no view opens.
  await signIn({ revokeDevices: {}, softwareTokenMfa: { checked: true } });
  expect(mfaHelper.revokeDevices).toHaveBeenCalledTimes(2);
  expect(sendRequest.mock.calls).toEqual([['updateDevices', 'POST', { devices: false }]]);
  expect(redirectToHome).toHaveBeenCalledOnce();
  expect(shown).toEqual([]);
});
