/*
 * Checks who is sent on to the home page and who stays on the sign-in page. Each row gives an
 * address, a cookie and the status with which the service answers, and a call of
 * `location.replace` counts as being led home.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { UserPrivateData } from '../../platform/private-key/private-key-store';
import { openTestPage } from '../test-page';
import { leadHome } from './lead-home';

afterEach(() => vi.unstubAllGlobals());

const invitation = '/m-login/?noredirect=true&familyInvitationCode=';
const activation = '/m-login/?noredirect=true&profileActivation&userId=';
const partners = '/m-login/?target_page=%2Fterms';

// With 'noredirect' the service isn't asked, so the status matters only for the partner's link:
// 401 keeps the user here, while 200 and 503 lead home. The stored id is 7, so an activation for 8
// stays and one for 7 doesn't, even with a name added.
test.each<[string, string, boolean, string?, number?]>([
  ['a bookmark', '/m-login/', true],
  ['a bookmark that was made after a session had ended', '/m-login/?noredirect=true&desktop=1&startMode=book', true],
  ['a window that was opened for a sign-in', '/m-login/?noredirect=true&closes=true', true],
  ['the questions of a clinic', '/m-login/?noredirect=true', false, 'appRequest-form-id=first-visit'],
  ['a bookmark, after the link of a mail', '/m-login/?noredirect=true', true, 'appRequest-email-verified=123456'],
  ['an invitation', `${invitation}new`, false],
  ['the invitation by which they came', `${invitation}old&precreationData=%7B%7D`, true],
  ['a profile that waits for its owner', `${activation}8`, false],
  ['their own profile, activated already', `${activation}7&name=Ann`, true],
  ['the link of a partner, once the session is over', partners, false],
  ['the link of a partner, opened again', partners, true, '', 200],
  ['the link of a partner, while the service has trouble', partners, true, '', 503],
  ['the link of a mail that has done its work', '/email-verified/123456', true],
  ['the sign-in page of the phone', '/login.en.html', false],
])('who is signed in and comes by %s (%s) is led home: %s', async (_, path, isLedHome, cookie = '', status = 401) => {
  openTestPage(`https://app.example${path}`);
  vi.stubGlobal('document', { cookie });
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('fetch', async () => ({ status }));
  const replace = vi.fn();
  // Keeps a real `URL` underneath, because `leadHome` also reads `pathname` and `search`.
  vi.stubGlobal('location', Object.assign(new URL(location.href), { replace }));
  Object.entries({ usedInvitation: 'old', vemo: '{"id":7}' }).forEach(([key, value]) => {
    localStorage.setItem(key, value);
  });
  // Not awaited, because `leadHome` never resolves once it has led the user home. The empty key
  // object is enough to count as signed in.
  void leadHome({ read: () => ({}) as UserPrivateData });
  // Lets the promises of the stubbed `fetch` finish before the result is checked.
  await new Promise((resolve) => setTimeout(resolve));
  expect(replace.mock.calls.length > 0).toBe(isLedHome);
});
