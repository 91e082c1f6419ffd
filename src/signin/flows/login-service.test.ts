/*
 * Runs the real `LoginService` with the real visitor, registration, hand-over and server classes,
 * while the identity service, `fetch`, navigation and messages are fakes. A test builds its
 * services with `page()`, makes one of the fakes fail or answer differently, and then checks the
 * result, the requested paths, the calls of the fakes and `localStorage`. The fakes are shared by
 * all tests, so `beforeEach` clears their calls and restores the normal answers: a correct
 * password and an existing account. Tests with a second factor start from `askedForCode`, which
 * stops at the view for the code.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import type { MfaType } from '../../platform/identity/password-sign-in';
import type { LoginResult, SecurityKeyService } from '../../platform/identity/security-key-service';
import { MfaCodeViewModel } from '../second-factor/code/mfa-code-view-model';
import { MfaSmsCodeViewModel } from '../second-factor/code/mfa-sms-code-view-model';
import * as codeStep from '../second-factor/code-step';
import { SignInServer } from '../server/sign-in-server';
import { fakeSignInServices, type SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import { SignUp } from '../sign-up/sign-up-service';
import { openTestPage } from '../test-page';
import type { ViewEntry } from '../views/define-view';
import { HandOver } from './hand-over';
import { type GoOn, LoginService } from './login-service';
import { Visitor } from './visitor';

/**
 * It has no `newRegistrationAccount`, so the sign-in treats this reply as an existing account.
 */
const user = { id: '7', dates: {}, termsAccepted: true };
/**
 * A function rather than a promise, so that the rejection arises only when the fake is called and
 * somebody handles it.
 */
const lost = () => Promise.reject(new SignInError('NetworkingError'));

/** Fake identity service, which records its calls. */
const keys = {
  loginCognitoUser: vi.fn<() => Promise<LoginResult>>(),
  checkLoginCode: vi.fn(async () => 'token'),
  rememberDevice: vi.fn(async () => {}),
  resetPassword: vi.fn(async () => {}),
  expectUser: vi.fn(),
  prepareSecurityKeyForUser: vi.fn(async () => undefined),
};
const fetched = vi.fn<typeof fetch>();
const showError = vi.fn();
const navigateToMain = vi.fn();
const navigate = vi.fn<(entry: ViewEntry) => void>();

/**
 * Builds fresh services, so that state inside `LoginService`, such as a lost password reset,
 * doesn't pass from one test to the next. The real classes all receive the same `services` object
 * and find each other through it. E-mail address and password are filled in here because
 * `loginWithCredentials` reads them from the visitor.
 */
function page(): SignInServices {
  const services = fakeSignInServices({
    app: { showLoading: () => {}, hideLoading: () => {} },
    accountViews: { getExistingAccountView: async (account) => ({ view: {} as never, viewModel: account }) },
    identity: { load: async () => keys as unknown as SecurityKeyService },
    languageService: { userLanguage: 'en' },
    messages: { showError, showMessage: () => {}, markHandled: () => {} },
    navigation: { navigate: navigate as SignInServices['navigation']['navigate'] },
    server: new SignInServer(),
    specificService: { navigateToMain },
  });
  services.signUp = new SignUp(services);
  services.visitor = new Visitor(services);
  services.handOver = new HandOver(services);
  services.loginService = new LoginService(services);
  services.visitor.updateEmail('Ann@Example.com');
  services.visitor.updatePassword('Password1');
  return services;
}

/**
 * Makes a fake for `fetch` that creates a new `Response` on each call, because the body of a
 * response can be read only once. A string is sent as it is, which lets a test send text that
 * isn't valid JSON.
 */
const reply =
  (body: unknown, status = 200) =>
  async () =>
    new Response(typeof body === 'string' ? body : JSON.stringify(body), {
      status,
      headers: { 'X-Vemora-Session': 's' },
    });
/**
 * Paths of all requests so far, in order. Requests that failed count too, because the fake records
 * the call before its promise rejects.
 */
const sent = () => fetched.mock.calls.map(([request]) => new URL((request as Request).url).pathname);

beforeEach(() => {
  openTestPage();
  Object.assign(texts, english);
  vi.clearAllMocks();
  // `clearAllMocks` empties the records of calls but keeps the fake answers. `mockReset` also
  // drops answers that an earlier test has set for `fetch`.
  vi.stubGlobal('fetch', fetched.mockReset().mockImplementation(reply(user)));
  // Set again for each test, because `askedForCode` replaces this answer with a lasting request
  // for a code.
  keys.loginCognitoUser.mockResolvedValue({ success: true, token: 'token' });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const refused = (code: string) => () => Promise.reject(Object.assign(new Error(code), { code }));

// All three attempts use one `LoginService`, since it remembers the lost reset. The first attempt
// loses the reply. In the second, the code is refused, so the new password is tried; that fails
// too, and the user gets the refusal of the code, not `NotAuthorizedException`. In the third, the
// code is refused again, but the password works.
test('a new password whose answer was lost signs in, though its code is used up by then', async () => {
  const { loginService, specificService } = page();
  specificService.onResetPassword = async () => {};
  keys.resetPassword.mockImplementationOnce(lost).mockImplementation(refused('CodeMismatchException'));
  await expect(loginService.resetPassword()).rejects.toMatchObject({ code: 'NetworkingError' });
  keys.loginCognitoUser.mockImplementationOnce(refused('NotAuthorizedException'));
  await expect(loginService.resetPassword()).rejects.toMatchObject({ code: 'CodeMismatchException' });
  expect(await loginService.resetPassword()).toEqual(user);
});

test('e-mail and password become a session and a key', async () => {
  expect(await page().loginService.loginWithCredentials()).toEqual(user);
  expect(keys.loginCognitoUser).toHaveBeenCalledWith('ann@example.com', 'Password1');
  expect(sent()).toEqual(['/auth/amazon']);
  // `invocationCallOrder` counts across all mocks, so this proves that `expectUser` ran before the
  // request for the session was sent.
  expect(keys.expectUser.mock.invocationCallOrder[0]).toBeLessThan(fetched.mock.invocationCallOrder[0]!);
  expect(keys.prepareSecurityKeyForUser).toHaveBeenCalledWith('amazon', 'token', user);
  expect(localStorage.getItem('sessionCookie')).toBe('s');
});

// Each `disturb` fails just one call, at a different step of the same sign-in. The second attempt
// with the same services must then run through, so a failure may leave nothing behind that blocks
// it. The `TypeError` of `fetch` has to arrive as `NetworkingError`, like a failure of the
// identity service.
test.each<[string, () => void]>([
  ['the password check', () => keys.loginCognitoUser.mockImplementationOnce(lost)],
  ['the exchange', () => fetched.mockRejectedValueOnce(new TypeError('Failed to fetch'))],
  ['the keys', () => keys.prepareSecurityKeyForUser.mockImplementationOnce(lost)],
])('without a connection at %s the sign-in fails, and works the next time', async (_step, disturb) => {
  const { loginService } = page();
  disturb();
  await expect(loginService.loginWithCredentials()).rejects.toMatchObject({ code: 'NetworkingError' });
  expect(await loginService.loginWithCredentials()).toEqual(user);
});

// With a provider, the same reply begins a registration. Here `withAccount` turns it into an
// error, before `onLoginSuccess` can remember a user.
test('an identity without an account is no sign-in by password', async () => {
  fetched.mockImplementation(reply({ newRegistrationAccount: {} }));
  await expect(page().loginService.loginWithCredentials()).rejects.toThrow('amazon_user_not_existing');
  expect(localStorage.getItem('vemo')).toBeNull();
});

const code = { key: '123456', shouldRememberDevice: true };

/**
 * Starts a sign-in that needs a code and returns once the view for the code is open. `press`
 * enters the code and waits until the view is no longer busy, whether the step worked or failed.
 */
async function askedForCode(goOn?: GoOn, mfaType: MfaType = 'SMS_MFA') {
  const services = page();
  const viewModel = mfaType === 'SMS_MFA' ? new MfaSmsCodeViewModel(services, '') : new MfaCodeViewModel(services);
  const entry = { view: {} as never, viewModel };
  // Both kinds lead to the view model made above, so that the test can press the buttons of the
  // very view that the sign-in opens.
  vi.spyOn(codeStep, 'loadCodeSteps').mockResolvedValue({ SMS_MFA: () => entry, SOFTWARE_TOKEN_MFA: () => entry });
  const cognitoUser = {} as never;
  keys.loginCognitoUser.mockResolvedValue({ success: false, mfaCodeRequired: true, mfaType, cognitoUser });
  const signIn = services.loginService.loginWithCredentials(goOn);
  await expect.poll(() => navigate).toHaveBeenCalled();
  const press = async () => {
    viewModel.trigger('next', code);
    await expect.poll(() => viewModel.loading).toBe(false);
  };
  // `signIn` is still pending here. It is wrapped in an object because an async function that
  // returned the bare promise would wait for it, and no code could be entered.
  return { signIn, press, viewModel };
}

// Press 1 fails at the code, press 2 at remembering the device, press 3 at the exchange, and press
// 4 succeeds. The code is therefore checked twice, not four times, and the device is remembered
// twice. The first `/auth/amazon` is the failed request of press 3.
test('after a failure the button for the code repeats only what is left', async () => {
  const { signIn, press } = await askedForCode();
  keys.checkLoginCode.mockImplementationOnce(lost);
  await press();
  keys.rememberDevice.mockImplementationOnce(lost);
  await press();
  fetched.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await press();
  expect(showError).toHaveBeenCalledTimes(3);
  await press();
  expect(await signIn).toEqual(user);
  expect(keys.checkLoginCode).toHaveBeenCalledTimes(2);
  expect(keys.rememberDevice).toHaveBeenCalledTimes(2);
  expect(sent()).toEqual(['/auth/amazon', '/auth/amazon', '/api/v1/updateDevices']);
});

test('the view for the code goes on each time that its button is pressed, and is busy until then', async () => {
  const goOn = vi.fn<GoOn>();
  const { press, signIn, viewModel } = await askedForCode(goOn);
  await press();
  expect(await signIn).toBeUndefined();
  // This promise never settles, so the view has to stay busy. `press` can't be used here, as it
  // would wait for the end of `loading`.
  goOn.mockReturnValueOnce(new Promise(() => {}));
  viewModel.trigger('next', code);
  await expect.poll(() => goOn.mock.calls).toEqual([[user], [user]]);
  expect(viewModel.loading).toBe(true);
  expect(keys.checkLoginCode).toHaveBeenCalledOnce();
});

// The third column counts calls of `loginCognitoUser`: 1 is the sign-in itself, and 2 means that
// `askAgain` has proved the password once more to try the same code again. The same refusal has a
// different result for each kind of code.
test.each<[MfaType, string, number, string]>([
  ['SOFTWARE_TOKEN_MFA', 'NotAuthorizedException', 2, ''],
  ['SOFTWARE_TOKEN_MFA', 'ExpiredCodeException', 1, 'This code was used already.'],
  ['SMS_MFA', 'NotAuthorizedException', 1, 'This code has expired.'],
  ['SMS_MFA', 'ExpiredCodeException', 1, 'This code has expired.'],
])(
  'a code of the kind %s is refused with "%s": the password is proved %i times',
  async (type, refusal, proofs, text) => {
    const { press, viewModel } = await askedForCode(() => {}, type);
    keys.checkLoginCode.mockRejectedValueOnce(Object.assign(new Error(), { code: refusal }));
    await press();
    expect(keys.loginCognitoUser).toHaveBeenCalledTimes(proofs);
    expect(viewModel.problemWith('code')).toMatch(text);
    // If there is no error text, the code was accepted at the second attempt, and the sign-in went on.
    expect(sent().length > 0).toBe(text === '');
  },
);

test('who goes back from the code has cancelled the sign-in', async () => {
  const { signIn, viewModel } = await askedForCode(vi.fn());
  viewModel.trigger('back', {});
  await expect(signIn).rejects.toMatchObject({ code: 'mfa_login_cancel' });
});

// The stored anonymous user and the reset account must both reach the query. The password `p&q`
// shows that values are encoded, since a bare `&` would cut it to `p`. The whole token object goes
// into the form, but the key is prepared with the plain `t`.
test('a provider signs in and goes on', async () => {
  localStorage.setItem('vemoCurrentUser', '{"id":"a1","anonymousPass":"p&q"}');
  localStorage.setItem('vemoIsSocialUser', 'false');
  const services = page();
  services.visitor.setResetAccountId('r1');
  await services.loginService.loginWithSocialProvider('facebook', { accessToken: 't' });
  const request = fetched.mock.lastCall![0] as Request;
  const { pathname, searchParams } = new URL(request.url);
  expect(pathname).toBe('/auth/fbNew');
  expect([...searchParams.keys()]).toEqual(['language', 'tzOffset', 'anonymousUser', 'pass', 'resetAccountId']);
  expect(searchParams.get('pass')).toBe('p&q');
  expect(Object.fromEntries(new URLSearchParams(await request.text()))).toEqual({
    idtoken: '{"accessToken":"t"}',
    authenticateOnly: '1',
  });
  expect(keys.prepareSecurityKeyForUser).toHaveBeenCalledWith('facebook', 't', user);
  expect(navigateToMain).toHaveBeenCalledExactlyOnceWith(user, undefined);
});

// `navigateToMain` is called here too, because it also opens the next view for a registration.
test('a provider without an account of ours begins a registration and stores nothing', async () => {
  fetched.mockImplementation(reply({ newRegistrationAccount: { realEmail: 'new@example.com' } }));
  const services = page();
  await services.loginService.loginWithSocialProvider('google', 'token');
  expect(services.signUp.current.getEmail()).toBe('new@example.com');
  expect(localStorage.getItem('sessionCookie')).toBeNull();
  expect(navigateToMain).toHaveBeenCalledOnce();
});

// The last column is the number of messages shown. With 0, the view of the existing account opens
// instead, hence `1 - errors` navigations. The promise rejects in every case, so the caller learns
// of the failure.
test.each([
  [409, { foundExistingAccount: { email: 'ann@example.com', provider: 'google' } }, 0],
  [409, 'not json', 1],
  [400, 'This sign-in has expired.', 1],
  [500, '', 1],
])('a refusal with %i %j opens the existing account or is said', async (status, body, errors) => {
  fetched.mockImplementation(reply(body, status));
  await expect(page().loginService.loginWithSocialProvider('google', 'token')).rejects.toThrow();
  expect(showError).toHaveBeenCalledTimes(errors);
  expect(navigate).toHaveBeenCalledTimes(1 - errors);
});

test('a reply that can not be read is never quoted: it may hold keys', async () => {
  fetched.mockImplementation(reply('{"privateKey":"SECRET"'));
  // The closing brace is missing from the reply, and messages of `JSON.parse` can quote the text
  // they failed on. Message, stack and the error's own properties are therefore all searched.
  const error = await page()
    .loginService.loginWithCredentials()
    .catch((reason) => reason);
  expect(`${error}${error.stack}${JSON.stringify(error)}`).not.toContain('SECRET');
});
