/*
 * Checks the three providers through their public methods, with faked plugins, scripts and browser
 * windows below them. `open` puts the fakes on the global object and builds the real native shell
 * on top, so a test also covers the way from the provider through the shell to the plugin.
 * `outcome` turns a failed sign-in into a plain value, which lets one table hold successes and
 * failures side by side. The mocks at the top are shared by all tests, and `beforeEach` clears
 * their calls and sets the page values again.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import english from '../../localization/texts/signin/en';
import { createNativeShell } from '../../platform/native-shell';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { AppleSignInProvider } from './apple';
import { FacebookSignInProvider } from './facebook';
import { GoogleSignInProvider } from './google';

const ANDROID = 'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 Chrome/124.0.0.0 Mobile Safari/537.36';
/**
 * The version is written with underscores, as in '12_5'.
 */
const iphone = (version: string) => `Mozilla/5.0 (iPhone; CPU iPhone OS ${version} like Mac OS X) AppleWebKit/605.1.15`;

const trackError = vi.fn();
const trackLoginError = vi.fn();
const loginGoogle = vi.fn(async () => undefined);
/**
 * Joins the arguments of both kinds of report into one text, so an empty result means that nothing
 * was reported.
 */
const reported = () => [...trackError.mock.calls, ...trackLoginError.mock.calls].flat().join();

/** Fakes a page with `globals`, such as a provider's script or a plugin. Returns the page's services. */
function open(globals: object, userAgent = 'test') {
  // The globals are in place before the shell is created, so the shell finds the plugins and the
  // user agent whenever it looks for them.
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value);
  vi.stubGlobal('navigator', { userAgent, onLine: true });
  const services = fakeSignInServices({ loginService: { loginGoogle }, reports: { trackError, trackLoginError } });
  // Replaces the fake shell among the services with a real one.
  return Object.assign(services, { nativeShell: createNativeShell() });
}

/** Resolves with the result of a sign-in. If the sign-in fails, resolves with the code of the error, or with the error
 *  itself. */
const outcome = (signIn: Promise<unknown>) => signIn.catch((error) => error.code ?? error);

// Sets the defaults: a page that isn't on the home screen and has ids for Apple and Facebook. A
// test can stub a value again, because its own stubs come later.
beforeEach(() => {
  openTestPage();
  vi.clearAllMocks();
  Object.assign(texts, english);
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  vi.stubGlobal('appleConfig', {
    token_validation: { client_id: 'local', redirect_uri: 'https://app.example/apple-code' },
  });
  vi.stubGlobal('fbNewConfig', { appId: 'local' });
});
// Undoes the stubs only. Functions that a provider assigns to the global object itself, such as
// `handleGoogleLogin`, stay until another provider overwrites them.
afterEach(() => vi.unstubAllGlobals());

describe('in the phone’s application', () => {
  const CANCEL = 'The user canceled the sign-in flow.';

  // Each row lists the plugin's answers in the order of the attempts. With '7' and 12501, the
  // first error allows a second attempt, and the second one is a cancellation. With 8 and 8, the
  // second error comes out unchanged and the token behind it is never fetched, because there is
  // only one repetition. An error of 10 allows none.
  test.each<[string, unknown[], unknown]>([
    ['signs in', [{ idToken: 't' }], { token: 't' }],
    ['is cancelled', [CANCEL], 'google_login_cancelled'],
    ['was not ready', [8, { idToken: 't' }], { token: 't' }],
    ['was not ready and is cancelled', ['7', 12501], 'google_login_cancelled'],
    ['is never ready', [8, 8, { idToken: 't' }], 8],
    ['fails', [10, { idToken: 't' }], 10],
  ])('Google %s', async (_how, answers, expected) => {
    const login = vi.fn((_options: object, done: (answer: unknown) => void, failed: (error: unknown) => void) => {
      const answer = answers.shift();
      // An object stands for success, and a number or a text for an error.
      if (typeof answer === 'object') done(answer);
      else failed(answer);
    });
    // Signing out fails in every row, which shows that the provider ignores this error.
    const logout = vi.fn((_done: () => void, failed: (error: string) => void) => failed('nobody'));
    const services = open({ cordova: {}, plugins: { googleplus: { login, logout } } }, ANDROID);
    expect(await outcome(new GoogleSignInProvider(services).signIn())).toEqual(expected);
    expect(logout).toHaveBeenCalledOnce();
    expect(login.mock.lastCall![0]).toMatchObject({ offline: false });
  });

  // The last column is the whole report, and it is empty for a cancellation. In the last row,
  // `quote` masks `signedRequest` because the name begins with "sig", while `status` stays
  // readable.
  test.each<[string, object, unknown, string]>([
    ['an access', { authResponse: { accessToken: 't' } }, { token: { accessToken: 't' } }, ''],
    ['a cancelled try', { errorCode: '4201' }, 'facebook_login_cancelled', ''],
    ['a cancelled try', { errorCode: 4201 }, 'facebook_login_cancelled', ''],
    ['a failure', { errorCode: 5 }, 'vemora_login_error', 'Facebook login error: {"errorCode":5}'],
    [
      'no access',
      { status: 'connected', authResponse: { signedRequest: 's' } },
      'vemora_login_error',
      'Invalid facebook response: {"status":"connected","authResponse":{"signedRequest":"***"}}',
    ],
  ])('Facebook answers %s', async (_what, answer, expected, report) => {
    const login = (_permissions: string[], done: (answer: object) => void, failed: (error: object) => void) =>
      'errorCode' in answer ? failed(answer) : done(answer);
    const services = open({ cordova: {}, facebookConnectPlugin: { login } }, ANDROID);
    expect(await outcome(new FacebookSignInProvider(services).signIn())).toEqual(expected);
    expect(reported()).toBe(report);
  });

  /** Fakes Apple's plugin, and an in-app browser that visits `addresses` one after another until it is closed. */
  function applePhone(userAgent: string, addresses: string[] = []) {
    // Holds the listeners by the name of their event; `loadstart` and `exit` are the ones used
    // here.
    const listeners: Record<string, (event: object) => void> = {};
    // Emptying the list ends the loop in `open`, as a closed window visits nothing more. The
    // `exit` listener then runs twice, once here and once after the loop.
    const close = vi.fn(() => {
      addresses.length = 0;
      listeners.exit!({});
    });
    const InAppBrowser = {
      open: vi.fn((_address: string, _target: string) => {
        // The visits wait for a microtask because the caller can add its listeners only after
        // `open` has returned. The final `exit` plays a user who closes the window.
        queueMicrotask(() => {
          while (addresses.length) listeners.loadstart!({ url: addresses.shift() });
          listeners.exit!({});
        });
        return {
          close,
          addEventListener: (name: string, listen: () => void) => Object.assign(listeners, { [name]: listen }),
        };
      }),
    };
    const answer = { identityToken: 'plugin', fullName: { givenName: 'Ann' }, email: 'ann@example.com' };
    const SignInWithApple = { signin: (_options: object, done: (answer: object) => void) => done(answer) };
    const provider = new AppleSignInProvider(
      open({ cordova: { InAppBrowser, plugins: { SignInWithApple } } }, userAgent),
    );
    provider.init();
    return { provider, InAppBrowser, close };
  }

  // The plugin is used from iOS 13 on, so 13_0 and 12_5 lie on the two sides of that limit.
  test.each([
    [iphone('13_0'), 'plugin'],
    [iphone('12_5'), 'window'],
    [ANDROID, 'window'],
  ])('on %s Apple is asked by the right way', async (userAgent, way) => {
    // The token tells which way was taken: the plugin answers 'plugin', and the part after "=" in
    // this address is 'window'.
    const { provider, InAppBrowser } = applePhone(userAgent, ['https://app.example/apple-handover#token=window']);
    expect(await provider.signIn()).toMatchObject({ token: way });
    if (way === 'window')
      expect(InAppBrowser.open.mock.lastCall![0]).toBe(
        'https://appleid.apple.com/auth/authorize?client_id=local' +
          '&redirect_uri=https%3A%2F%2Fapp.example%2Fapple-code&response_type=code%20id_token&response_mode=form_post',
      );
  });

  // These addresses differ from the hand-over page in scheme, host or path, or aren't addresses at
  // all. In the one with "@", the host is evil.example, and app.example is merely a user name.
  test.each([
    'https://evil.example/apple-handover#token=t',
    'http://app.example/apple-handover#token=t',
    'https://app.example.evil.example/apple-handover#token=t',
    'https://app.example@evil.example/apple-handover#token=t',
    'https://app.example/apple-handover/more#token=t',
    'https://app.example/redirect?to=/apple-handover#token=t',
    'about:blank#/apple-handover#token=t',
    'no address /apple-handover#token=t',
  ])('a token from %s is nobody’s', async (address) => {
    const { provider, close } = applePhone(ANDROID, [address]);
    expect(await outcome(provider.signIn())).toBe('apple_login_cancelled');
    // A foreign page doesn't end the window. The sign-in fails only once the window exits without
    // a token.
    expect(close).not.toHaveBeenCalled();
  });

  // Splitting "#token=" at "=" gives an empty text and not undefined. That is enough to close the
  // window, but `signIn` treats the empty token as cancelled.
  test('an empty hand-over closes the window and signs nobody in', async () => {
    const { provider, close } = applePhone(ANDROID, ['https://app.example/apple-handover#token=']);
    expect(await outcome(provider.signIn())).toBe('apple_login_cancelled');
    expect(close).toHaveBeenCalledOnce();
  });
});

describe('in a browser', () => {
  const user = { email: 'ann@example.com', name: { firstName: 'Ann', lastName: 'Lee' } };
  const fullName = { givenName: 'Ann', familyName: 'Lee' };

  // An empty `state` passes like a missing one, while 'other' is refused although a token came
  // with it. The user gets the same code for each failure, and only the report tells them apart.
  test.each<[string, () => Promise<object>, unknown, string]>([
    ['a token', async () => ({ authorization: { id_token: 't' } }), { token: 't' }, ''],
    [
      'a token and a name',
      async () => ({ authorization: { id_token: 't', state: '' }, user }),
      { token: 't', email: user.email, fullName },
      '',
    ],
    [
      'another question',
      async () => ({ authorization: { id_token: 't', state: 'other' } }),
      'apple_login_cancelled',
      'Apple answered with a state that is not ours',
    ],
    ['nothing', async () => ({}), 'apple_login_cancelled', ''],
    [
      'a failure',
      () => Promise.reject({ error: 'popup_closed_by_user', id_token: 't' }),
      'apple_login_cancelled',
      'Apple login error: {"error":"popup_closed_by_user","id_token":"***"}',
    ],
  ])('Apple answers %s', async (_what, signIn, expected, report) => {
    const init = vi.fn();
    const provider = new AppleSignInProvider(open({ AppleID: { auth: { init, signIn } } }));
    expect(await outcome(provider.signIn())).toEqual(expected);
    // Apple's API is already on the page, so no script is added, but `init` still has to run
    // before the sign-in.
    expect(init).toHaveBeenCalledWith(expect.objectContaining({ clientId: 'local', usePopup: true, state: '' }));
    expect(reported()).toBe(report);
  });

  // The missing id is found before any script is requested. It ends in the report about a missing
  // library, and the user sees a mere cancellation.
  test('a page without an id for Apple reports it, and says nothing', async () => {
    vi.stubGlobal('appleConfig', { token_validation: { client_id: '', redirect_uri: '' } });
    expect(await outcome(new AppleSignInProvider(open({})).signIn())).toBe('apple_login_cancelled');
    expect(reported()).toMatch('missing');
  });

  // Both the status and the access have to be right; either one alone counts as cancelled.
  test.each([
    ['connected', { accessToken: 't' }, { token: { accessToken: 't' } }],
    ['connected', null, 'facebook_login_cancelled'],
    ['unknown', { accessToken: 't' }, 'facebook_login_cancelled'],
  ])('Facebook answers "%s" with %o', async (status, authResponse, expected) => {
    const FB = { init: vi.fn(), login: (done: (answer: object) => void) => done({ status, authResponse }) };
    const provider = new FacebookSignInProvider(open({ FB }));
    provider.init();
    // Plays Facebook's script, which calls the function that `init` has installed. Without this
    // call, the sign-in would wait for the 3 seconds of the time-out, and `FB.init` would not run.
    (globalThis as unknown as { fbAsyncInit(): void }).fbAsyncInit();
    expect(await outcome(provider.signIn())).toEqual(expected);
    expect(FB.init).toHaveBeenCalledWith({ appId: 'local', cookie: true, xfbml: false, version: 'v19.0' });
  });

  // The constructor installs `handleGoogleLogin`, but only `init` binds the event to
  // `loginGoogle`. So 'early' is stored without starting a sign-in, and a later `signIn` returns
  // it. After `init`, 'late' replaces the token and starts the sign-in by itself.
  test('Google says by itself who has signed in, and the page remembers it', async () => {
    const provider = new GoogleSignInProvider(open({}));
    const { handleGoogleLogin } = globalThis as unknown as { handleGoogleLogin(response: object): void };
    expect(await outcome(provider.signIn())).toBe('google_down');
    handleGoogleLogin({ credential: 'early' });
    expect(loginGoogle).not.toHaveBeenCalled();
    provider.init();
    expect(await provider.signIn()).toEqual({ token: 'early' });
    handleGoogleLogin({ credential: 'late' });
    expect(loginGoogle).toHaveBeenCalledOnce();
    expect(await provider.signIn()).toEqual({ token: 'late' });
  });

  test('from the home screen Google can not be asked', async () => {
    // This `matchMedia` replaces the default from `beforeEach`.
    const provider = new GoogleSignInProvider(open({ matchMedia: () => ({ matches: true }) }));
    await expect(provider.signIn()).rejects.toMatchObject({
      code: 'vemora_login_error',
      message: english.clientHomeAppNotSupported,
    });
  });
});
