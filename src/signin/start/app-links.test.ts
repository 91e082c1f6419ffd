/*
 * Checks what a deep link may cause: which requests are sent, what reaches `loginSAML` and what is
 * stored. `page` joins the real request reader, accounts and server with mocked sign-in services,
 * so a path runs through the real parsing down to a stubbed `fetch`. The mocks are shared by the
 * tests, and `beforeEach` clears their calls and sets the answers again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { AppRequestReader } from '../../shell/links/app-request-reader';
import { Accounts } from '../server/accounts';
import { SignInServer } from '../server/sign-in-server';
import { fakeSignInServices, type SignInServices } from '../services';
import { loadDoctorAssets } from '../specific/doctor-assets';
import { openTestPage } from '../test-page';
import { beginRegistration, openAppLink } from './app-links';

const fetched = vi.fn<typeof fetch>();
const loginSAML = vi.fn();
const showMessage = vi.fn();
const getSAMLUserData = vi.fn(async () => undefined);
const tryLoginWithOrdavio = vi.fn(async () => ({ ordavioLinkData: { site: 'partner' } }));

function page(): SignInServices {
  const services = fakeSignInServices({
    app: { showLoading: () => {}, hideLoading: () => {} },
    page: { isNativeShell: true },
    loginService: { loginSAML },
    messages: { showMessage },
    partnerSignIn: { getSAMLUserData, tryLoginWithOrdavio },
    navigation: { navigateToLoginMain: () => {} },
    specificService: { onUniversalLink: () => {} },
    server: new SignInServer(),
  });
  // These two are given the finished `services` object, so they can be added only after it exists.
  services.appRequests = new AppRequestReader(services);
  services.accounts = new Accounts(services);
  return services;
}

beforeEach(() => {
  openTestPage();
  vi.clearAllMocks();
  // `clearAllMocks` forgets the calls but keeps the implementations. Without this line, the
  // rejection that one test sets would last into the next test.
  loginSAML.mockResolvedValue(undefined);
  // Creates a new response for each call, because a body can be read only once. The empty object
  // has no e-mail address, which `openAppLink` treats as an old link.
  vi.stubGlobal(
    'fetch',
    fetched.mockImplementation(async () => new Response('{}')),
  );
});
afterEach(() => vi.unstubAllGlobals());

const open = (path: string, params = {}) => openAppLink({ path, params }, page());
/**
 * Reads the encoded path, so a slash inside a code shows as '%2F' and can be told from a slash
 * between two parts.
 */
const addresses = () => fetched.mock.calls.map(([request]) => new URL((request as Request).url).pathname);

// In the first case the path is cut at '?', which leaves '12%2B3'. That is decoded to '12+3' and
// must be encoded again for the request.
test.each([
  ['a code', '/email-verified/12%2B3?x=1', ['/api/v1/getEmailByVerificationCode/12%2B3']],
  [
    'a code with slashes',
    '/email-verified/..%2F..%2Fm-logout',
    ['/api/v1/getEmailByVerificationCode/..%2F..%2Fm-logout'],
  ],
])('%s of a link stays one part of the address', async (_kind, path, sent) => {
  await open(path);
  expect(addresses()).toEqual(sent);
  // The fake service doesn't know the code, so the user reads that the link is old.
  expect(showMessage).toHaveBeenCalledExactlyOnceWith(texts.mailLinkIsOld);
});

// Encoding doesn't help here: `encodeURIComponent` leaves dots alone, and a URL parser resolves
// '..' and '%2e%2E' alike as a step up. So such a code has to be refused before a request is made.
test.each(['..', '.', '%2e%2E'])('"%s" is no code: nothing is sent', async (code) => {
  await expect(open(`/email-verified/${code}`)).rejects.toThrow();
  expect(() => loadDoctorAssets(decodeURIComponent(code), 'https://app.example')).toThrow();
  expect(fetched).not.toHaveBeenCalled();
});

test('a link can not plant keys, a session or another user', async () => {
  const key = { id: '1', vemoraUserId: '1', privateKey: 'planted', publicKey: 'planted' };
  const planted = {
    id: '1',
    sessionCookie: 'planted',
    securityKey: key,
    newSecurityKey: key,
    deliveredPrivateKey: key,
    loginInfo: { deliveredPrivateKey: key, anonymousUpdated: true, profileData: { firstName: 'Ann' } },
  };
  const link = (data: unknown) => `/app-request/new-registration/${encodeURIComponent(JSON.stringify(data))}`;
  // The first three links bring no `newRegistrationAccount`: one lacks it, one is null and one is
  // no JSON. Each ends before `loginSAML`.
  await open(link(planted));
  await open(link(null));
  await open('/app-request/new-registration/%7Bnot-json');
  expect(loginSAML).not.toHaveBeenCalled();

  // With an account the registration begins, but the id, the cookie and the keys are gone, and the
  // number 5 has become the text '5'.
  await open(link({ ...planted, isNewUser: true, newRegistrationAccount: { realEmail: 'ann@example.com', subId: 5 } }));
  expect(loginSAML).toHaveBeenCalledExactlyOnceWith({
    newRegistrationAccount: { realEmail: 'ann@example.com', subId: '5' },
    isNewUser: true,
    loginInfo: { profileData: { firstName: 'Ann' } },
  });
  expect(localStorage.getItem('securityKey')).toBeNull();
});

test('a browser brings the same registration in a cookie, decoded already', async () => {
  loginSAML.mockRejectedValue(new Error('shown already'));
  // The single '%' would make a second decoding fail, so this shows that `beginRegistration` takes
  // the text as it is. The rejected `loginSAML` must not reject the call either.
  const sent = { newRegistrationAccount: { realEmail: '100%@example.com' } };
  await beginRegistration(JSON.stringify(sent), page());
  expect(loginSAML.mock.lastCall![0].newRegistrationAccount).toEqual(sent.newRegistrationAccount);
});

test('the token of a partner signs in, and an account that is not linked is remembered', async () => {
  await open('/app-request/auth/one-time', { ordavio: 'value' });
  expect(getSAMLUserData).toHaveBeenCalledExactlyOnceWith({ auth_token: 'one-time' });
  expect(tryLoginWithOrdavio).toHaveBeenCalledExactlyOnceWith('value');
  expect(JSON.parse(localStorage.getItem('ordavioLinkData')!)).toEqual({ site: 'partner' });
});
