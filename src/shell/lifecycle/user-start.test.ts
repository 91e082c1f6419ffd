// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { texts } from '../../localization';
import type { UserPrivateData } from '../../platform/private-key/private-key-store';
import { fakeServices } from '../fake-services';
import { RequestError } from '../requests/request-error';
import { FakeStorage } from '../storage/fake-storage';
import type { UserData } from '../user/user-data';
import { isPageHeld } from './is-page-held';
import { UserStart } from './user-start';

interface Given {
  /** reply of the server to the request for the user data; missing if the page already knows its user */
  reply?: Partial<UserData> | Error;
  /** id of the user who has used this device last */
  known?: string;
  /** id of the user whose private key is on this device */
  keyOf?: string;
  isNativeShell?: boolean;
  isOffline?: boolean;
  isShare?: boolean;
}

const offline = new RequestError('offline', 0);

let log: string[];
let userStart: UserStart;
let onKeysChanged: () => void;
let key: UserPrivateData;

async function start(given: Given): Promise<string[]> {
  const { reply, known } = given;
  log = [];
  key = {} as UserPrivateData;
  const services = fakeServices({
    pageLife: { catchUp: async () => void log.push('catch up') },
    user: {
      id: reply ? undefined : '1',
      isShare: given.isShare,
      configPromise: reply && (reply instanceof Error ? Promise.reject(reply) : Promise.resolve(reply as UserData)),
      readKnownData: () => (known ? { id: known, dates: {} } : undefined),
      apply(data) {
        this.id = data.id;
      },
      checkUserKeys() {
        return this.id === (given.keyOf ?? '1');
      },
      getUserPrivateData() {
        return this.checkUserKeys!() ? key : null;
      },
      isReplaced: () => given.keyOf !== '',
      onKeysChanged(handler) {
        onKeysChanged = handler;
      },
    },
    page: { isNativeShell: given.isNativeShell, reload: () => void log.push('reload') },
    site: {
      isOnLine: () => !given.isOffline,
      redirectToStart: () => void log.push('start page'),
      redirectToLogin: () => void log.push('sign in'),
    },
    dialogs: { showMessage: async (error: unknown) => void log.push(`said ${error}`) },
    webNotifications: { start() {}, stop() {} },
    serviceHooks: { preloadInitialData: () => void log.push('load') },
  });
  // A real page applies the user data before any other code gets the reply. This line does the same.
  if (reply && !(reply instanceof Error)) services.user.apply(reply);
  userStart = new UserStart(services);
  await userStart.begin(Promise.resolve());
  await Promise.resolve();
  return [...log, ...(userStart.isReady ? ['ready'] : [])];
}

beforeEach(() => {
  const listen = vi.spyOn(window, 'addEventListener');
  onTestFinished(() => {
    for (const [event, listener, options] of listen.mock.calls) removeEventListener(event, listener, options);
    listen.mockRestore();
    document.documentElement.className = '';
    document.body.replaceChildren();
  });
  vi.stubGlobal('localStorage', new FakeStorage());
  vi.stubGlobal('sessionStorage', new FakeStorage());
});

test.each<[string, Given, string[]]>([
  ['a page that knows its user', {}, ['load', 'ready']],
  ['a user without a key on this device', { keyOf: '' }, ['sign in']],
  ['the user of the last start, and the key of somebody who came after', { keyOf: '2' }, ['reload']],
  ['an answer about somebody whose key was replaced', { reply: { id: '1' }, keyOf: '2' }, ['sign in']],
  ['an answer', { reply: { id: '1' } }, ['load', 'ready']],
  ['an ended session', { reply: new RequestError('', 401), known: '1' }, ['start page']],
  ['no connection, and the user of the last start', { reply: offline, known: '1' }, ['load', 'ready']],
  ['no connection, and the key of somebody who came after', { reply: offline, known: '1', keyOf: '2' }, ['sign in']],
  ['no connection, and nobody known', { reply: offline }, ['said offline', 'reload']],
])('%s', async (_case, given, expected) => {
  expect(await start(given)).toEqual(expected);
});

const settled = () => new Promise((resolve) => setTimeout(resolve));
const isCovered = () => document.documentElement.classList.contains('shows-nothing');

const change = async (given: Given, keyOf: string) => {
  log = [];
  given.keyOf = keyOf;
  key = {} as UserPrivateData;
  onKeysChanged();
  await settled();
  return [...log, ...(isCovered() ? ['covered'] : [])];
};

/** Simulates unsaved entries: browsers would ask before they leave the page. */
const holdPage = () => window.addEventListener('beforeunload', (event) => event.preventDefault());

test.each<[string, string, boolean, string[], boolean?]>([
  ['lets the same user go on after they signed in once more', '1', false, []],
  ['leads to the sign-in page when nobody is signed in any more', '', false, ['sign in', 'covered']],
  ['covers what was typed when nobody is signed in any more', '', true, ['covered']],
  ['covers a page whose sign-in page has no connection', '', false, ['covered'], true],
  ['starts anew for somebody else', '2', false, ['reload', 'covered']],
  ['starts anew for somebody else, whatever was typed', '2', true, ['reload', 'covered']],
])('a change in another window %s', async (_what, keyOf, isHeld, expected, isOffline) => {
  const given: Given = { keyOf: '1', isOffline };
  await start(given);
  if (isHeld) holdPage();
  expect(await change(given, keyOf)).toEqual(expected);
  // The former user signs in again.
  expect(await change(given, '1')).toEqual(expected.length ? ['catch up'] : []);
});

test('what was typed waits for its owner, and whoever comes in their place finds nothing of it', async () => {
  const given: Given = { keyOf: '1' };
  await start(given);
  holdPage();
  const isBack = vi.fn();
  void userStart.signInAgain(key).then(isBack);
  await settled();
  expect([log, isCovered(), userStart.isUserGone]).toEqual([['load'], true, true]);
  // The sign-in page has deleted the private key. This page stays covered until the next sign-in stores a new key.
  expect(await change(given, '')).toEqual(['covered']);
  // A request that begins while the private key is missing has to wait, because the service would refuse it.
  const isKeyBack = vi.fn();
  void userStart.untilKeyIsBack().then(isKeyBack);
  await settled();
  expect(isKeyBack).not.toHaveBeenCalled();
  expect([await change(given, '1'), isBack.mock.calls.length]).toEqual([['catch up'], 1]);
  expect(isKeyBack).toHaveBeenCalled();

  void userStart.signInAgain(key);
  await settled();
  expect(await change(given, '2')).toEqual(['reload', 'covered']);
  // The browser doesn't ask whether to leave the page, although the page has unsaved entries.
  expect(isPageHeld()).toBe(false);
  expect(localStorage.getItem('refreshData')).toBe('true');
});

test('on a phone nobody is kept from signing in by what is unfinished, and reads first that it may be lost', async () => {
  await start({ isNativeShell: true });
  holdPage();
  void userStart.signInAgain(key);
  await settled();
  expect([log, isCovered()]).toEqual([['load'], true]);
  expect(document.body.textContent).toContain(texts.unfinishedIsLost);
  document.querySelector<HTMLElement>('.signed-out button')!.click();
  expect([log, isPageHeld()]).toEqual([['load', 'sign in'], false]);
});

test('a page in a call leaves when it is over, unless the same user is back by then', async () => {
  const given: Given = { keyOf: '1' };
  await start(given);
  let endCall = () => {};
  const call = () => {
    const isOver = new Promise<void>((resolve) => (endCall = resolve));
    userStart.untilFree = () => isOver;
  };
  call();
  expect(await change(given, '')).toEqual([]);
  endCall();
  await settled();
  expect(log).toEqual(['sign in']);
  expect(await change(given, '1')).toEqual(['catch up']);

  call();
  // Simulates a reply with which the service tells this page that the session has ended.
  void userStart.signInAgain(key);
  expect(await change(given, '')).toEqual([]);
  expect(await change(given, '1')).toEqual([]);
  endCall();
  await settled();
  expect(log).toEqual(['catch up']);

  call();
  expect(await change(given, '2')).toEqual([]);
  // Another user has signed in, so the service refuses the requests of this page. `signInAgain` must not sign that user
  // out.
  void userStart.signInAgain(null);
  endCall();
  await settled();
  expect(log).toEqual(['catch up', 'reload']);
});

test('whoever signs in in another window, and only then presses here, stays signed in and goes on, also in a call', async () => {
  const given: Given = { keyOf: '1' };
  await start(given);
  const keyBefore = key;
  userStart.untilFree = () => new Promise(() => {});
  await change(given, '1');
  await userStart.signInAgain(keyBefore);
  expect(log).toEqual(['catch up']);
});

test('whoever looks at a share signs in again, whoever has a key on the device', async () => {
  await start({ isShare: true, keyOf: '2' });
  void userStart.signInAgain(null);
  await settled();
  expect(log).toEqual(['load', 'sign in']);
});
