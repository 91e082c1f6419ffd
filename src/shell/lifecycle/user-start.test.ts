// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { UserPrivateData } from '../../platform/private-key/private-key-store';
import { fakeServices } from '../fake-services';
import { RequestError } from '../requests/request-error';
import { FakeStorage } from '../storage/fake-storage';
import type { UserData } from '../user/user-data';
import { UserStart } from './user-start';

interface Given {
  /** what the server answers, when the page doesn't know its user */
  reply?: Partial<UserData> | Error;
  /** user of the last start on this device */
  known?: string;
  /** whose private key lies on this device */
  keyOf?: string;
}

const offline = new RequestError('offline', 0);

let log: string[];
let userStart: UserStart;
let onKeysChanged: () => void;

async function start(given: Given): Promise<string[]> {
  const { reply, known } = given;
  log = [];
  const services = fakeServices({
    pageLife: { catchUp: async () => void log.push('catch up') },
    user: {
      id: reply ? undefined : '1',
      configPromise: reply && (reply instanceof Error ? Promise.reject(reply) : Promise.resolve(reply as UserData)),
      readKnownData: () => (known ? { id: known, dates: {} } : undefined),
      apply(data) {
        this.id = data.id;
      },
      checkUserKeys() {
        return this.id === (given.keyOf ?? '1');
      },
      getUserPrivateData() {
        return this.checkUserKeys!() ? ({} as UserPrivateData) : null;
      },
      isReplaced: () => given.keyOf !== '',
      onKeysChanged(handler) {
        onKeysChanged = handler;
      },
    },
    page: { reload: () => void log.push('reload') },
    site: { redirectToStart: () => void log.push('start page'), redirectToLogin: () => void log.push('sign in') },
    dialogs: { showMessage: async (error: unknown) => void log.push(`said ${error}`) },
    serviceHooks: { preloadInitialData: () => void log.push('load') },
  });
  // The request road applies the answer before anybody gets it.
  if (reply && !(reply instanceof Error)) services.user.apply(reply);
  userStart = new UserStart(services);
  await userStart.begin(Promise.resolve());
  await Promise.resolve();
  return [...log, ...(userStart.isReady ? ['ready'] : [])];
}

beforeEach(() => {
  vi.stubGlobal('localStorage', new FakeStorage());
  vi.stubGlobal('sessionStorage', new FakeStorage());
});

test.each<[string, Given, string[]]>([
  ['a page that knows its user', {}, ['load', 'ready']],
  ['a user without a key on this device', { keyOf: '2' }, ['sign in']],
  ['an answer', { reply: { id: '1' } }, ['load', 'ready']],
  ['an ended session', { reply: new RequestError('', 401), known: '1' }, ['start page']],
  ['no connection, and the user of the last start', { reply: offline, known: '1' }, ['load', 'ready']],
  ['no connection, and the key of somebody who came after', { reply: offline, known: '1', keyOf: '2' }, ['sign in']],
  ['no connection, and nobody known', { reply: offline }, ['said offline', 'reload']],
])('%s', async (_case, given, expected) => {
  expect(await start(given)).toEqual(expected);
});

const change = async (given: Given, keyOf: string) => {
  log = [];
  given.keyOf = keyOf;
  onKeysChanged();
  await Promise.resolve();
  return [...log, ...[...document.querySelectorAll('dialog')].map(() => 'covered')];
};

test.each<[string, string, string[]]>([
  ['lets the same user go on after they signed in once more', '1', []],
  ['starts anew for somebody else', '2', ['reload', 'covered']],
  ['leads to the sign-in page when nobody is signed in any more', '', ['sign in', 'covered']],
])('a change in another window %s', async (_what, keyOf, expected) => {
  const given: Given = { keyOf: '1' };
  await start(given);
  expect([await change(given, keyOf), localStorage.getItem('refreshData')]).toEqual([
    expected,
    keyOf === '2' ? 'true' : null,
  ]);
  // The browser has asked, and the user stays with what they have typed.
  expect(await change(given, '1')).toEqual(expected.length ? ['catch up'] : []);
  expect(sessionStorage.getItem('isKeyGone')).toBeNull();
});

test('a page in a call leaves when it is over, unless the same user is back by then', async () => {
  const given: Given = { keyOf: '1' };
  await start(given);
  let endCall = () => {};
  userStart.untilFree = () =>
    new Promise((resolve) => {
      endCall = resolve;
    });
  expect(await change(given, '')).toEqual([]);
  endCall();
  await Promise.resolve();
  expect(log).toEqual(['sign in']);
  expect(await change(given, '1')).toEqual(['catch up']);

  expect(await change(given, '')).toEqual([]);
  expect(await change(given, '1')).toEqual([]);
  endCall();
  await Promise.resolve();
  expect(log).toEqual([]);
});
