/*
 * Sends one error through `trackLoginError` and reads the body of the resulting request. Secrets
 * are planted in storage, a cookie, the key record, the typed values and the error itself, so the
 * test shows both what a report keeps and what it drops.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeSignInServices } from '../services';
import { ReplyError } from '../sign-in-error';
import { openTestPage } from '../test-page';
import { SignInReports } from './sign-in-reports';

afterEach(() => vi.unstubAllGlobals());

test('a report tells what happened, and nothing that opens an account', () => {
  openTestPage();
  const fetched = vi.fn<typeof fetch>(async () => new Response());
  vi.stubGlobal('fetch', fetched);
  // `trackError` also writes the cleaned text to the console, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  localStorage.setItem('sessionCookie', 'SESSION-1');
  localStorage.setItem('vemoCurrentUser', '{"id":"1","anonymousPass":"SECRET-2"}');
  vi.stubGlobal('document', { cookie: 'appRequest-email-verified=SECRET-3' });
  const key = { id: 'local:1', vemoraUserId: '7', publicKey: 'public', privateKey: 'SECRET-4' };
  const loginInfo = {
    provider: 'amazon',
    email: 'ann@example.com',
    realEmail: 'ann@example.com',
    deliveredPrivateKey: key,
  };
  const reports = new SignInReports(
    fakeSignInServices({
      identity: { id: 'local:1' },
      privateKeys: { read: () => key, held: new Set(['SECRET-4']) },
      server: { url: 'https://app.example' },
      visitor: {
        password: 'SECRET-5',
        code: 'SECRET-6',
        loggedVemoData: { id: '7', dates: {}, loginInfo, newSecurityKey: key },
      },
    }),
  );
  // Has the three-part shape of a signed token. SECRET-7 isn't in the list that `SignInReports`
  // passes to `withoutSecrets`, so it can't be removed by comparison with that list.
  const token = `${btoa('{"alg":"RS256"}')}.SECRET-7.signature`;
  const quoted = ['SESSION-1', 'SECRET-2', 'SECRET-4', 'SECRET-5', 'SECRET-6', token].join(' ');
  const address = 'https://app.example/auth/google?pass=SECRET-2';
  reports.trackLoginError(new ReplyError(`Refused: ${quoted} at ${address}`, { status: 500, responseText: quoted }));

  const [where, request] = fetched.mock.lastCall!;
  expect(where).toBe('https://app.example/trackClientError');
  const { errorMessage, page } = JSON.parse(String(request!.body));
  expect(page).toBe('login');
  expect(errorMessage).toContain('Refused');
  expect(errorMessage).toContain('EmailCookie: set');
  // Comes from the key record, which is reported without its `privateKey`; the other fields must
  // survive.
  expect(errorMessage).toContain('"vemoraUserId":"7"');
  // The e-mail address stays out because only `provider` and `anonymousUpdated` are copied from
  // `loginInfo`.
  expect(errorMessage).not.toMatch(/SECRET|SESSION|ann@example/);
});
