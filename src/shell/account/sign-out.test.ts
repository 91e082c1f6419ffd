/*
 * Runs the real `SignOut` against fake services that note their steps in `done`, then compares
 * that list with the order expected on the web and on the phone. Storage is fake too, so that the
 * removal of the session token can be read back. The list is shared by all the tests and has to be
 * emptied before each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { RequestError } from '../requests/request-error';
import { FakeStorage } from '../storage/fake-storage';
import { SignOut } from './sign-out';

const done: string[] = [];
const note = (step: string) => () => void done.push(step);

/** Signs out, and notes each step in `done`. The step with the name `failing` rejects. */
function signOut({ isNativeShell = false, failing = '', isOffline = false, isRefused = false, isOver = false }) {
  // The name is noted before the step can reject, so a failed step is in the list too. `isOver`
  // makes both requests fail with 401, which counts as signed out already and doesn't stop the
  // phone.
  const step = (name: string) => async () => {
    done.push(name);
    if (isOver) throw new RequestError('', 401);
    if (name === failing) throw new Error(name);
  };
  return new SignOut(
    fakeServices({
      app: { showLoading() {}, hideLoading() {} },
      dialogs: {
        showMessage: async (_text: unknown, callback?: () => void) => {
          done.push('message');
          // Acts as if the user closed the message at once, which is why "cover" follows "message"
          // without a connection.
          callback?.();
        },
      },
      moduleService: {
        // `start` reads `cancelLogout` as soon as `trigger` returns, so the record has to be
        // changed synchronously.
        trigger: (_event: string, record: object) => void Object.assign(record, { cancelLogout: isRefused }),
      },
      page: { isNativeShell, openPage: (address: string) => void done.push(address) },
      requests: { ajax: step('session') as never },
      site: {
        getLogoutUrl: () => 'https://app.example/m-logout',
        isOnLine: () => !isOffline,
        redirectToLogin: note('sign-in page'),
      },
      user: { clearUserPrivateData: note('key') },
      userStart: { leaveIfReplaced: () => Boolean(done.push('cover')) },
      webNotifications: { signOut: step('notifications') },
    }),
  );
}

beforeEach(() => {
  done.length = 0;
  vi.stubGlobal('localStorage', new FakeStorage());
});

test.each([
  ['on the web', {}, ['key', 'notifications', '/logout']],
  ['on the web without a connection', { isOffline: true }, ['key', 'notifications', 'message', 'cover']],
  ['on a phone', { isNativeShell: true }, ['key', 'notifications', 'session', 'sign-in page']],
  [
    'on a phone that stays registered',
    { isNativeShell: true, failing: 'notifications' },
    ['key', 'notifications', 'message'],
  ],
  [
    'on a phone whose session stays',
    { isNativeShell: true, failing: 'session' },
    ['key', 'notifications', 'session', 'message'],
  ],
  [
    'on a phone whose session has ended already',
    { isNativeShell: true, isOver: true },
    ['key', 'notifications', 'session', 'sign-in page'],
  ],
  ['with unsaved changes', { isRefused: true }, []],
])('signing out %s', async (_where, situation, steps) => {
  await signOut(situation).start(false);
  expect(done).toEqual(steps);
});

test('unsaved changes are given up when they have to be', async () => {
  // With `force`, `beforeLogout` isn't triggered, so nothing gets the chance to refuse.
  await signOut({ isRefused: true }).start(true);
  expect(done.at(-1)).toBe('/logout');
});

test('a browser that stays registered is signed out all the same', async () => {
  // `leaveWeb` opens the page in its `finally` block and doesn't catch the error, so the caller
  // still sees the rejection.
  await expect(signOut({ failing: 'notifications' }).start(false)).rejects.toThrow();
  expect(done.at(-1)).toBe('/logout');
});

test.each([false, true])('the session token goes with the session, on the phone: %s', async (isNativeShell) => {
  localStorage.setItem('sessionCookie', 'token');
  await signOut({ isNativeShell }).start(false);
  expect(localStorage.getItem('sessionCookie')).toBeNull();
});
