// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { AppRequestReader } from './app-request-reader';
import { Links } from './links';

const openWindow = vi.fn();
/**
 * All tests share this instance and its mock, so the recorded calls have to be cleared before each
 * test.
 */
const links = new Links(fakeServices({ nativeShell: { openWindow } }));

beforeEach(() => openWindow.mockClear());

// URL parsers ignore the case of a scheme, leading spaces and line breaks within the address. So "
// java\nscript:" means the same as "javascript:" and has to be refused too.
test.each([
  ['https://example.com', true],
  ['tel:+4520123456', true],
  ['otpauth://totp/x', true],
  ['', false],
  ['javascript:alert(1)', false],
  [' java\nscript:alert(1)', false],
  ['VBScript:x', false],
  ['data:text/html,<script>', false],
])('%j opens: %s', (address, isOpened) => {
  links.openLink(address);
  expect(openWindow).toHaveBeenCalledTimes(isOpened ? 1 : 0);
});

// An address without a scheme gets "https:", while an explicit "http:" is kept.
test.each([
  [' example.com/a ', 'https://example.com/a'],
  ['http://example.com', 'http://example.com'],
  ['//www.example.com', 'https://www.example.com'],
])('%j is taken for %s, and what people write doesn’t know its opener', (typed, address) => {
  links.openLinkSafe(typed);
  links.openWrittenLink(typed);
  // The third argument may be left out, so it defaults to an empty string before it is searched.
  expect(openWindow.mock.calls.map(([opened, , features = '']) => [opened, features.includes('noopener')])).toEqual([
    [address, false],
    [address, true],
  ]);
});

test('a request of the site is read once, unless it is kept', () => {
  const reader = new AppRequestReader(fakeServices({ page: { isNativeShell: false } }));
  // biome-ignore lint/suspicious/noDocumentCookie: as the site sets it
  document.cookie = 'appRequest-join-group=a%2Fb=c; path=/';
  expect(reader.isAppRequest()).toBe(true);
  // The order of the calls matters: the first keeps the cookie, the second deletes it, and the
  // later ones find nothing.
  const read = [reader.getAppRequest('join-group', true), reader.getAppRequest('join-group')];
  expect([...read, reader.getAppRequest('join-group'), reader.isAppRequest()]).toEqual(['a/b', 'a/b', '', false]);
});

test('a request of a link waits on the phone for the one who asks for it', () => {
  const reader = new AppRequestReader(fakeServices({ page: { isNativeShell: true } }));
  const link = { path: '/app-request/join-group/a1', params: {} };
  // Written as raw JSON, so the test also fixes the key and the format under which the link is
  // stored.
  localStorage.appLinkEventData = JSON.stringify(link);
  // Asking for another name doesn't match the path, so it returns an empty token and leaves the
  // link for the calls below.
  expect(reader.getAppRequest('new-case')).toBe('');
  expect(reader.getAppLinkData('/app-request/', true)).toEqual({ eventData: link, tokenParam: 'join-group/a1' });
  expect([reader.getAppRequest('join-group'), reader.getAppRequest('join-group')]).toEqual(['a1', '']);
});
