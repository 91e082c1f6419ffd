import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import type { SignInData } from '../user-data';
import { HandOver } from './hand-over';

const openPage = vi.fn();
const endSession = vi.fn(async () => {});
const key = { id: '', vemoraUserId: '7', publicKey: '', privateKey: 'a+b/c=&d' };
let privateKey: typeof key | null;
const data: SignInData = { id: '7', dates: {}, termsAccepted: true };

const handOver = (isNativeShell = false, termsAccepted = true, answer: 'accept' | 'decline' | 'none' = 'accept') =>
  new HandOver(
    fakeSignInServices({
      app: { showLoading: () => {}, hideLoading: () => {} },
      languageService: { userLanguage: 'de' },
      messages: { showError: () => {} },
      page: { isNativeShell, openPage },
      privateKeys: {
        read: () => privateKey,
        clear: () => {
          privateKey = null;
        },
        write: async (record) => {
          privateKey = record as typeof key;
        },
      },
      server: { endSession },
      specificService: { onBeforeRedirectToHome: async () => {} },
      terms: { navigateToAcceptTerms: async (accept, decline) => ({ accept, decline, none: undefined })[answer]?.() },
      visitor: { loggedUserId: '7', loggedVemoData: { ...data, termsAccepted } },
    }),
  );

beforeEach(() => {
  vi.clearAllMocks();
  privateKey = key;
  openTestPage();
});
afterEach(() => vi.unstubAllGlobals());

test.each([
  ['', '/m/'],
  ['?desktop=1', '/m/?desktop=1'],
  ['?target_page=%2Fprofile%3Ftab%3D2', '/profile?tab=2'],
  ['?target_page=%2F%2F%2Fprofile', '/profile'],
  // With a "/" in front, browsers read the next three targets as "//evil.example", which is another site.
  ['?target_page=%5Cevil.example', '/m/?target_page=%5Cevil.example'],
  ['?target_page=%09/evil.example', '/m/?target_page=%09/evil.example'],
  ['?target_page=%2F%0A%5Cevil.example', '/m/?target_page=%2F%0A%5Cevil.example'],
  ['?target_page=https://evil.example', '/https://evil.example'],
  ['?target_page=javascript:alert(1)', '/javascript:alert(1)'],
  ['?target_page=.//evil.example', '/.//evil.example'],
  ['?target_page=%E0%A4%A', '/m/?target_page=%E0%A4%A'],
])('after a sign-in at "%s" the browser opens %s', (query, address) => {
  openTestPage(`https://app.example/m-login/${query}`);
  const opened = handOver().getWebLocation();
  expect(opened).toBe(address);
  expect(new URL(opened, location.href).origin).toBe('https://app.example');
});

test('an application that asks for access gets each value in its own place', () => {
  const query = 'oauth=1&client_id=app&redirect_uri=https%3A%2F%2Fclient.example%2F%3Fa%3D1%26userId%3D8&state=s%2F1';
  openTestPage(`https://app.example/m-login/?${query}`);
  const { pathname, searchParams } = new URL(handOver().getWebLocation(), location.href);
  expect(pathname).toBe('/authorize');
  expect(searchParams.get('redirect_uri')).toBe('https://client.example/?a=1&userId=8');
  expect(searchParams.getAll('userId')).toEqual(['7']);
  expect(searchParams.get('privateKey')).toBe('a+b/c=&d');
});

test('a phone opens the home page in the language of the user', async () => {
  void handOver(true).redirectToHome();
  await expect.poll(() => openPage).toHaveBeenCalled();
  expect(openPage).toHaveBeenCalledExactlyOnceWith('home.de.html');
});

test.each([
  ['accepts', 'accept', { opened: 1, isSignedIn: true, ended: 0 }],
  ['declines', 'decline', { opened: 0, isSignedIn: false, ended: 1 }],
  ['closes the page in place of an answer to', 'none', { opened: 0, isSignedIn: false, ended: 0 }],
] as const)('who %s the terms', async (_does, answer, expected) => {
  void handOver(false, false, answer).redirectToHome();
  await new Promise((resolve) => setTimeout(resolve));
  const opened = openPage.mock.calls.length;
  expect({ opened, isSignedIn: privateKey === key, ended: endSession.mock.calls.length }).toEqual(expected);
});

test('keys never lie in plain text, and nothing of the last user passes for this one', () => {
  localStorage.setItem('vemo', '{"id":"6"}');
  const leftForViewer = ['currentImageData', 'currentUserPrivateKey'];
  const ofLastUser = ['sessionCookie', 'deviceToken', 'registration-email', 'profileName', ...leftForViewer];
  for (const name of ofLastUser) localStorage.setItem(name, 'of user 6');
  const secret = { ...key, privateKey: 'SECRET' };
  const loginInfo = { realEmail: 'ann@example.com', deliveredPrivateKey: secret };
  handOver().storeLoginVemoData({ ...data, loginInfo, newSecurityKey: secret, deliveredPrivateKey: secret }, 'google');
  const stored = Object.fromEntries(
    ['vemo', 'sessionCookie', 'deviceToken', 'user-email'].map((k) => [k, localStorage.getItem(k)]),
  );
  expect(JSON.stringify(stored)).not.toContain('SECRET');
  expect(stored).toMatchObject({ sessionCookie: null, deviceToken: null, 'user-email': 'ann@example.com' });
  expect(ofLastUser.map((name) => localStorage.getItem(name))).not.toContain('of user 6');
});
