// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import { texts } from '../../localization';
import { fakeServices } from '../fake-services';
import type { PageFacts } from '../page-facts';
import type { User } from '../user/user';
import { Site } from './site';
import { findSiteRoot } from './site-root';

/**
 * Shared by all sites in these tests, so its calls have to be cleared before each test.
 */
const replacePage = vi.fn();

/**
 * By default a desktop browser without a share; each argument overrides single facts. `Site` reads
 * the stored host, the delay and the start mode while it is constructed, so a test has to fill the
 * storage and `config` before it calls this.
 */
function site(page: Partial<PageFacts> = {}, user: Partial<User> = {}, system?: 'ios' | 'android') {
  return new Site(
    fakeServices({
      page: { isNativeShell: false, query: [], hash: () => '#tabstrip-messages', replacePage, ...page },
      nativeShell: { isOnline: () => false, device: { system } as never },
      user: { clearUserPrivateData() {}, ...user },
    }),
  );
}

beforeEach(() => {
  vi.clearAllMocks();
  localStorage.clear();
  sessionStorage.clear();
  config.vemoraStartMode = undefined;
  config.specialUserData = null;
  config.___onLine = undefined;
  texts._language = 'de';
});

// A port alone doesn't decide the scheme. "localhost:3000" gets http, but
// "app.vemora.example:8443" keeps https, because it equals the host of a page loaded over HTTPS. A
// stored host without a port gets https even if the page itself uses http.
test.each([
  ['localhost:3000', 'app://localhost', 'http://localhost:3000'],
  ['app.vemora.example', 'https://localhost', 'https://app.vemora.example'],
  ['app.vemora.example', 'http://localhost:8080', 'https://app.vemora.example'],
  [null, 'https://app.vemora.example', 'https://app.vemora.example'],
  [null, 'http://127.0.0.1:8080', 'http://127.0.0.1:8080'],
  [null, 'https://app.vemora.example:8443', 'https://app.vemora.example:8443'],
])('the site of host %s on the page %s is %s', (stored, page, root) => {
  expect(findSiteRoot(stored, new URL(page))).toBe(root);
});

// The first parameter is joined with "?" or, if the address already has a query, with "&". The
// delay is 3000 because the storage is empty.
test.each<[string, Partial<PageFacts>, Partial<User>, string, string]>([
  ['the web', {}, {}, 'a', 'a'],
  ['a slow test', { query: ['delay'] }, {}, 'a', 'a?delayTime=3000'],
  ['a share', {}, { isShare: true, id: 'b c' }, 'a?x=1', 'a?x=1&shareId=b%20c'],
  ['a share on a phone', { isNativeShell: true }, { isShare: true, id: '1' }, 'a', 'a?shareId=1&isPhoneGap=true'],
])('an address for %s', (_where, page, user, url, prepared) => {
  expect(site(page, user).prepareUrl(url)).toBe(prepared);
});

test('the API of a phone lies on the site, that of a browser beside the page', () => {
  localStorage.vemoraUrl = 'localhost:3000';
  expect(site({ isNativeShell: true }).apiUrl('profile')).toBe('http://localhost:3000/api/v1/profile');
  expect(site().apiUrl('profile')).toBe('/api/v1/profile');
});

// A phone asks only the native shell, which is offline here, so the override `true` has no effect.
// In a browser, "online" in the query comes before the override, and the override before
// `navigator.onLine`.
test.each<[string, Partial<PageFacts>, boolean | undefined, boolean]>([
  ['a phone without a connection', { isNativeShell: true }, true, false],
  ['a browser', {}, undefined, true],
  ['a browser in a test without a connection', {}, false, false],
  ['an address that says so', { query: ['online'] }, false, true],
])('%s is online: %#', (_where, page, override, isOnLine) => {
  config.___onLine = override;
  expect(site(page).isOnLine()).toBe(isOnLine);
});

// On a phone, the site opens a local page and returns before it would delete the key, so
// `takesKey` is true only for the web rows.
test.each<[string, Partial<PageFacts>, (site: Site) => void, string, boolean?]>([
  ['start', {}, (s) => s.redirectToStart(), '/m-login/?noredirect=true', true],
  ['sign-in', { isDesktopApp: true }, (s) => s.redirectToLogin(true), '/m-login/?noredirect=true&desktop=1', true],
  ['start on a phone', { isNativeShell: true }, (s) => s.redirectToStart(), 'index.html'],
  ['sign-in on a phone', { isNativeShell: true }, (s) => s.redirectToLogin(true), 'login.de.html'],
])('the way to the %s page', (_page, facts, leave, address, takesKey = false) => {
  const clearUserPrivateData = vi.fn();
  leave(site(facts, { clearUserPrivateData }));
  expect(replacePage.mock.calls).toEqual([[address]]);
  // `clearUserPrivateData` deletes the user's private key. If the sign-in page found that key in the browser, it would
  // open the application again.
  expect(clearUserPrivateData).toHaveBeenCalledTimes(Number(takesKey));
});

// The second call stops at the `#isLeaving` flag, which belongs to one `Site` and is never reset.
test('several failures lead to the start once', () => {
  const left = site();
  left.redirectToStart();
  left.redirectToStart();
  expect(replacePage).toHaveBeenCalledOnce();
});

test('a start mode leads to the profile once, and goes along to the sign-in page', () => {
  // The site writes an empty text into pages that have no special purpose. In that case, the stored start mode counts.
  config.vemoraStartMode = '';
  sessionStorage.vemoraStartMode = 'book';
  const first = site();
  expect(localStorage.vemoraSection).toBe('profile');
  delete localStorage.vemoraSection;
  site();
  expect(localStorage.vemoraSection).toBeUndefined();
  // `first` has kept the mode since its construction, so it can still pass "book" on.
  first.redirectToLogin(true);
  expect(replacePage).toHaveBeenCalledWith('/m-login/?noredirect=true&startMode=book');
  // Leaving for the sign-in page has removed the stored `removeStartMode` entry, so the next site
  // leads to the profile again.
  site();
  expect(localStorage.vemoraSection).toBe('profile');
});

// The phone row leaves `isNativeShell` false, as in a phone's browser, so only `device.system`
// keeps it on the page. The hash goes along, so the section isn't lost.
test.each<[string, Partial<PageFacts>, Partial<User>, 'ios' | undefined, boolean]>([
  ['a desktop browser', {}, {}, undefined, true],
  ['the desktop edition', { isDesktopApp: true }, {}, undefined, false],
  ['a share', {}, { isShare: true }, undefined, false],
  ['a phone', {}, {}, 'ios', false],
])('%s leaves for the right edition: %#', (_where, page, user, system, isLeaving) => {
  expect(site(page, user, system).leaveWrongEdition()).toBe(isLeaving);
  expect(replacePage.mock.calls).toEqual(isLeaving ? [['/#tabstrip-messages']] : []);
});

// None of these texts can be parsed as an address once it has a scheme, so the page's own host is
// used. "a:b:c" doesn't count as a host with a port either, because no digits follow its last
// colon.
test.each(['not a host', 'a:b:c', '%'])('%s is no address of a service: the page asks its own', (stored) => {
  expect(findSiteRoot(stored, { host: 'app.example', protocol: 'https:' })).toBe('https://app.example');
});
