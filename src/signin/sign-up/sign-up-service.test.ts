/*
 * Runs `SignUpService` with a real `SignInServer` on top of a stubbed `fetch`, so the tests see
 * the requests as they would leave the page. `signUp` returns a service whose form is already
 * filled in. Each test then decides what `fetch` or the sign-in answers, and counts the calls to
 * tell a registration from a mere sign-in.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SignInServer } from '../server/sign-in-server';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { SignUpService } from './sign-up-service';

const fetched = vi.fn<typeof fetch>();
const loginWithCredentials = vi.fn();
/**
 * Stands for a lost connection in both steps. From `fetch` it comes out as an error with the code
 * `NetworkingError`; from the sign-in it reaches the caller unchanged.
 */
const offline = new TypeError('Failed to fetch');

function signUp({ anonymousUser = true, resetAccountId = '' } = {}): SignUpService {
  const service = new SignUpService(
    fakeSignInServices({
      languageService: { userLanguage: 'en' },
      loginService: { loginWithCredentials },
      server: new SignInServer(),
      visitor: {
        anonymousUser: anonymousUser ? { id: 'a1', anonymousPass: 'p' } : undefined,
        updateEmail: () => {},
        updatePassword: () => {},
        getResetAccountId: () => resetAccountId,
        getFamilyInvitationData: () => null,
        recallFamilyInvitation: () => {},
      },
    }),
  );
  service.setEmail('ann@example.com');
  service.setPassword('Password1');
  service.setEssentials({ firstName: 'An' });
  // Replaces the first name given just before, because later data wins when `setEssentials`
  // merges. The first test expects `Ann`.
  service.setEssentials({ firstName: 'Ann' });
  return service;
}

beforeEach(() => {
  openTestPage();
  vi.clearAllMocks();
  // The reset also drops one-time answers that a test has queued but not used. A new `Response` is
  // made for each call, since a body can be read only once.
  vi.stubGlobal(
    'fetch',
    fetched.mockReset().mockImplementation(async () => new Response('{}')),
  );
});
afterEach(() => vi.unstubAllGlobals());

test('registers the person and signs in', async () => {
  await signUp().signUpUser();
  const body = await (fetched.mock.lastCall![0] as Request).json();
  // Further fields, such as the language, are ignored by this comparison. The country code is null
  // because none has been stored.
  expect(body).toMatchObject({
    account: {
      email: 'ann@example.com',
      password: 'Password1',
      provider: 'amazon',
      extraAccountData: { anonymousUser: 'a1', pass: 'p', resetAccountId: '', initialCountryCode: null },
    },
    firstName: 'Ann',
    isFromFamilyInvitation: false,
  });
  expect(loginWithCredentials).toHaveBeenCalledOnce();
  // This entry makes the next sign-in move the anonymous user's keys to the new account.
  expect(JSON.parse(localStorage.getItem('pendingAnonymousUpdate')!)).toEqual({
    provider: 'amazon',
    email: 'ann@example.com',
  });
});

// The last column tells whether empty fields are sent. An anonymous id `a1` or a reset id `r1`
// means that a profile is taken over, so they are left out; with neither, the profile is sent as
// entered.
test.each([
  ['entered without an account', {}, false],
  ['prepared by a clinic', { anonymousUser: false, resetAccountId: 'r1' }, false],
  ['of nobody yet', { anonymousUser: false }, true],
])('fields left empty are sent for a profile %s: %#', async (_whose, visitor, isSent) => {
  const service = signUp(visitor);
  // Covers the kinds of emptiness: an empty string, null, and an object whose values are all
  // empty.
  const left = { lastName: '', fullName: { middleName: '' }, birthDate: null, sex: '' };
  const leftShared = { region: { id: '', name: '' }, state: null, address: '' };
  // `customEssentials` has no entries at all, which doesn't count as empty, so it is sent in all
  // three cases.
  const entered = { firstName: 'Ann', customEssentials: {} };
  service.setEssentials({ ...entered, ...left, coreSharedProfile: { ...leftShared, city: 'Varna' } });
  await service.signUpUser();
  // Takes out what isn't part of the profile, so that the exact comparison below sees profile
  // fields only.
  const { account, language, timezoneOffset, loginForms, isFromFamilyInvitation, ...sent } = await (
    fetched.mock.lastCall![0] as Request
  ).json();
  expect(sent).toEqual({
    ...entered,
    ...(isSent && left),
    coreSharedProfile: { ...(isSent && leftShared), city: 'Varna' },
  });
});

test('who asks again while the account is being made waits for the same one', async () => {
  const service = signUp();
  // The second call starts before the first has settled and gets the same promise.
  await Promise.all([service.signUpUser(), service.signUpUser()]);
  expect(fetched).toHaveBeenCalledOnce();
  expect(loginWithCredentials).toHaveBeenCalledOnce();
});

test('when only the sign-in failed, the next try registers nobody again', async () => {
  const service = signUp();
  // The registration is remembered before the sign-in starts, so the second try goes straight to
  // the sign-in.
  loginWithCredentials.mockRejectedValueOnce(offline);
  await expect(service.signUpUser()).rejects.toBe(offline);
  await service.signUpUser();
  expect(fetched).toHaveBeenCalledOnce();
  expect(loginWithCredentials).toHaveBeenCalledTimes(2);
});

test('when the answer was lost, an account that exists by now is the one just made', async () => {
  const service = signUp();
  fetched.mockRejectedValueOnce(offline);
  await expect(service.signUpUser()).rejects.toMatchObject({ code: 'NetworkingError' });
  // A 409 counts as success only because the earlier request failed without an answer. On a new
  // service, as in the next test, the same reply is an error.
  fetched.mockResolvedValueOnce(new Response('In use', { status: 409 }));
  await service.signUpUser();
  expect(loginWithCredentials).toHaveBeenCalledOnce();
});

test('an address in use is said in the words of the service', async () => {
  fetched.mockResolvedValueOnce(new Response('In use', { status: 409 }));
  await expect(signUp().signUpUser()).rejects.toMatchObject({ serverErrorText: 'In use' });
  expect(loginWithCredentials).not.toHaveBeenCalled();
});

test('a script that asks for a token gets it in place of the sign-in', async () => {
  fetched.mockResolvedValueOnce(new Response('{"token":{"accessToken":"t"}}'));
  // A token in the reply ends the sign-up early, before `loginNewUser` is reached.
  expect(await signUp().signUpUser({ requestAccessToken: true })).toBe('t');
  expect(loginWithCredentials).not.toHaveBeenCalled();
});
