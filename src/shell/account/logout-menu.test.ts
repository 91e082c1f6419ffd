// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { showLogoutMenu } from './logout-menu';

/**
 * Starts hidden, as `showLogoutMenu` reveals the menu only after filling in the name.
 */
const MENU = `
  <nav id="desktop-logout" style="display: none">
    <i class="signed-initials"></i> <b class="signed-name"></b> <a class="signout-action">Sign out</a>
  </nav>`;

const logout = vi.fn();
const trackError = vi.fn();
/**
 * Looks the menu up on each call, because `beforeEach` replaces the element.
 */
const menu = () => document.querySelector<HTMLElement>('#desktop-logout')!;

const show = (getJSON: () => Promise<unknown>) =>
  showLogoutMenu(
    fakeServices({ accountActions: { logout }, reports: { trackError }, requests: { getJSON: getJSON as never } }),
  );

beforeEach(() => {
  vi.clearAllMocks();
  document.body.innerHTML = MENU;
});

// The space after "Lee" checks that the name is trimmed. Splitting at line breaks and wider gaps
// must leave one piece, so a stray space would fail the test.
test('the menu names the user and signs out', async () => {
  await show(async () => [{ firstName: 'Ann', lastName: 'Lee ' }]);
  expect(
    menu()
      .textContent?.trim()
      .split(/\s{2,}|\n/),
  ).toEqual(['AL Ann Lee Sign out']);
  expect(menu().style.display).toBe('block');
  menu().querySelector<HTMLElement>('.signout-action')!.click();
  expect(logout).toHaveBeenCalledOnce();
});

// A failed request gives an empty name, which turns on the class `km-profile` in place of
// initials. The error is still reported once.
test('without a name it shows a sign, and still lets the user out', async () => {
  await show(() => Promise.reject(new Error('no profile')));
  expect(menu().querySelector('.signed-initials')!.className).toContain('km-profile');
  expect(menu().style.display).toBe('block');
  expect(trackError).toHaveBeenCalledOnce();
});

// The profile is requested only after the menu has been found.
test('a page without the menu asks for nothing', async () => {
  document.body.innerHTML = '';
  const getJSON = vi.fn();
  await show(getJSON);
  expect(getJSON).not.toHaveBeenCalled();
});
