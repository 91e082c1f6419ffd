// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { Application } from '../../toolkit';
import { fakeServices } from '../fake-services';
import { deleteCookie } from '../helpers/cookies';
import { MissingFileError } from '../helpers/missing-file';
import { RequestError } from '../requests/request-error';
import { ownedKeys, stored } from '../storage/keys';
import { StorageService } from '../storage/storage-service';
import { AppRequests } from './app-requests';

/**
 * Handlers append "name token" here, so the tests check both which requests were opened and in
 * which order.
 */
let log: string[];
let isOnLine: boolean;
let userId: string;
const [trackError, showMessage] = [vi.fn(), vi.fn()];

/**
 * Belongs to the latest call of `requests()`, so `left()` can be used only after such a call.
 */
let storageService: StorageService;

/**
 * Builds a new service, as a page load would. Cookies and `localStorage` outlive the call, so
 * calling this again within a test stands for the next start of the application.
 */
function requests(isNativeShell = false, app = new Application()) {
  const services = fakeServices({
    app,
    dialogs: { showMessage },
    page: { isNativeShell, storage: localStorage },
    reports: { trackError },
    site: { isOnLine: () => isOnLine },
    user: { id: userId },
  });
  // `StorageService` takes the same object that it is then added to, so it can only be created
  // after `fakeServices` has returned.
  services.storageService = storageService = new StorageService(services);
  const service = new AppRequests(services);
  const note = (name: string) => async (token: string) => {
    // Logs one step late, so the order in `log` is right only if `handleWaiting` waits for each
    // handler before it calls the next.
    await Promise.resolve();
    log.push(`${name} ${token}`);
  };
  service.register('join', note('join'));
  service.register('share', note('share'));
  service.register('protocol', note('protocol'), { isAlone: true });
  service.register('invite', note('invite'), { isAlone: true });
  service.register('/viewdoctor/', note('doctor'));
  service.register('payment', (_token, link) => void log.push(`payment ${link?.params.result}`));
  return service;
}

/** Returns the names of the requests that are stored for this user. */
const left = () => storageService.ownParts(ownedKeys.openedLink);

/**
 * Stores the token exactly as given. Decoding, such as "%2F" to "/", is left to the reader.
 */
const setCookie = (name: string, token: string) => {
  // biome-ignore lint/suspicious/noDocumentCookie: as the site does
  document.cookie = `appRequest-${name}=${token}; path=/`;
};

// Stored requests, cookies and recorded calls would otherwise leak into the next test.
// `localStorage.clear` doesn't touch cookies, so these are deleted one by one.
beforeEach(() => {
  [log, isOnLine, userId] = [[], true, 'u1'];
  vi.clearAllMocks();
  localStorage.clear();
  for (const cookie of document.cookie.split('; ')) deleteCookie(cookie.split('=')[0]!);
});

// "join" and "share" aren't listed in `ORDER`, so they run as registered, although the cookie of
// "share" is set first. "protocol" is listed and is alone, so the other two are taken from their
// cookies but stay stored. "form-skip" has no handler, so its cookie isn't touched.
test.each([
  [{ share: '2', join: 'a%2Fb%20c' }, ['join a/b c', 'share 2'], [], ''],
  [{ join: '1', invite: '2', protocol: '3' }, ['protocol 3'], ['join', 'invite'], ''],
  [{ 'form-skip': '1' }, [], [], 'appRequest-form-skip=1'],
])('requests by cookie %o', async (cookies, expected, waiting, ofOthers) => {
  for (const [name, token] of Object.entries(cookies)) setCookie(name, token!);
  await requests().handleWaiting();
  expect(log).toEqual(expected);
  expect([left(), document.cookie]).toEqual([waiting, ofOthers]);
});

// Each of these requests is alone, so one call handles one of them, and four need four calls. The
// first call already moves all four from the cookies into the storage.
test('the place that a link names comes first, whichever feature was registered first', async () => {
  const service = requests();
  const note = (name: string) => () => void log.push(name);
  for (const name of ['auth', 'accept-invite', 'form-id']) service.register(name, note(name), { isAlone: true });
  for (const name of ['auth', 'accept-invite', 'form-id', 'protocol']) setCookie(name, '1');
  for (let start = 0; start < 4; start++) await service.handleWaiting();
  expect(log).toEqual(['protocol 1', 'form-id', 'auth', 'accept-invite']);
});

// In the first round "result" resolves with true, so "case all" stays stored. In the second round
// the new cookie overwrites it, because only one request is kept for each name. So "case all" is
// never logged.
test('a request may turn out to be all that the user came for', async () => {
  const service = requests();
  service.register('result', (token) => Promise.resolve(token === 'all'));
  service.register('case', (token) => void log.push(`case ${token}`));
  for (const token of ['all', 'part']) {
    setCookie('result', token);
    setCookie('case', token);
    await service.handleWaiting();
  }
  expect(log).toEqual(['case part']);
});

// "%E0%A4%A" ends in an incomplete escape, so `decodeURIComponent` throws. The reader then deletes
// the cookie, which is why the second start has nothing to report.
test('a token that can’t be read is reported once, without the token, and the others are handled', async () => {
  setCookie('join', '%E0%A4%A');
  setCookie('share', '2');
  await requests().handleWaiting();
  await requests().handleWaiting();
  expect(log).toEqual(['share 2']);
  expect(trackError.mock.calls).toEqual([[expect.not.stringContaining('%E0')]]);
});

// A plain `Error` doesn't count as passing, so "group" is removed at its first failure.
// `handleWaiting` stops there, and "case" is handled only by the second call.
test('a request that fails is shown, and the ones behind it wait', async () => {
  const service = requests();
  const failure = new Error('no such group');
  service.register('group', () => Promise.reject(failure));
  service.register('case', (token) => void log.push(`case ${token}`));
  setCookie('group', '1');
  setCookie('case', '2');
  await service.handleWaiting();
  expect(showMessage).toHaveBeenCalledWith(failure);
  expect(left()).toEqual(['case']);
  await service.handleWaiting();
  expect(log).toEqual(['case 2']);
});

test.each([
  ['closes the message', false],
  ['loads the page again', true],
])('files of a link didn’t arrive: it is opened when the patient %s', async (_what, isReload) => {
  // Lies outside `open`, so that the service of a second start also sees that the files have
  // arrived.
  let isLost = true;
  const open = () => {
    const service = requests();
    service.register('group', async (token) => {
      if (isLost) throw new MissingFileError('');
      log.push(`group ${token}`);
    });
    return service;
  };
  showMessage.mockImplementationOnce(async () => {
    isLost = false;
    // A promise that never settles keeps the first service from trying again, as if its page were
    // gone. Only the second service can then open the stored request.
    if (isReload) await new Promise(() => {});
  });
  setCookie('group', '1');
  await open().handleWaiting();
  if (isReload) await open().handleWaiting();
  await vi.waitFor(() => expect([log, left()]).toEqual([['group 1'], []]));
});

// The handler doesn't wait for the view, so it succeeds even though the screen fails. The failure
// is noticed only because `#open` listens for "loadFailed" and loads the current view before the
// request is removed.
test('the last screen of a link didn’t arrive: it is opened when the patient closes the message', async () => {
  const app = new Application();
  const screen = vi.fn().mockRejectedValueOnce(new MissingFileError('')).mockResolvedValue({ default: {} });
  app.viewEngine.define({ id: 'group', screen });
  const service = requests(false, app);
  service.register('group', () => void app.viewEngine.showView('#group'));
  showMessage.mockResolvedValueOnce(undefined);
  setCookie('group', '1');
  await service.handleWaiting();
  expect(left()).toEqual(['group']);
  await vi.waitFor(() => expect([screen.mock.calls.length, left()]).toEqual([2, []]));
});

// Failures without a line aren't counted, so nine starts don't reach the limit of five. Closing
// the message doesn't repeat the request either, so there is one message for each start.
test('without a line a link waits for the next start, however many there are', async () => {
  isOnLine = false;
  showMessage.mockResolvedValue(undefined);
  setCookie('group', '1');
  for (let start = 0; start < 9; start++) {
    const service = requests();
    service.register('group', () => Promise.reject(RequestError.of({ status: 0 })));
    await service.handleWaiting();
    // Lets the callback of the closed message run before the next start.
    await new Promise((resolve) => setTimeout(resolve));
  }
  expect([showMessage.mock.calls.length, left()]).toEqual([9, ['group']]);
});

test.each([
  [400, []],
  [401, ['group']],
  [404, []],
  [408, ['group']],
  [425, ['group']],
  [429, ['group']],
  [503, ['group']],
])('after %i there wait %j', async (status, waiting) => {
  const service = requests();
  service.register('group', () => Promise.reject(RequestError.of({ status })));
  setCookie('group', '1');
  await service.handleWaiting();
  expect(left()).toEqual(waiting);
});

// Closing the message repeats a request once, so a start makes up to two attempts. The first start
// counts failures 1 and 2, the second 3 and 4, and the third reaches 5 and removes the request.
// The other six starts find nothing.
test('a link that never opens doesn’t come back for ever', async () => {
  showMessage.mockResolvedValue(undefined);
  const open = vi.fn().mockRejectedValue(RequestError.of({ status: 500 }));
  setCookie('group', '1');
  for (let start = 0; start < 9; start++) {
    const service = requests();
    service.register('group', open);
    await service.handleWaiting();
    await new Promise((resolve) => setTimeout(resolve));
  }
  expect([open.mock.calls.length, showMessage.mock.calls.length, left()]).toEqual([5, 5, []]);
});

// Links are taken over only when a call begins. The second link, written while the first is being
// handled, therefore stays in `appLinkEventData` until the next call.
test('a link that is opened while another one opens waits for its turn', async () => {
  const service = requests(true);
  service.register('open', async (token) => {
    if (token === '1') stored.appLinkEventData.write({ path: '/app-request/open/2', params: {} });
    log.push(token);
  });
  stored.appLinkEventData.write({ path: '/app-request/open/1', params: {} });
  await service.handleWaiting();
  await service.handleWaiting();
  expect([log, stored.appLinkEventData.read()]).toEqual([['1', '2'], undefined]);
});

// The token is whatever follows the prefix, without decoding. A name that begins with "/" is
// itself the prefix, so "/viewdoctor/x/CODE" gives "x/CODE". The last path has no handler, so its
// link stays stored.
test.each([
  ['/app-request/join/a+b', ['join a+b'], false],
  ['/app-request/payment/1', ['payment ok'], false],
  ['/viewdoctor/x/CODE', ['doctor x/CODE'], false],
  ['/app-request/new-registration/1', [], true],
])('the phone opens the application with %s', async (path, expected, isLeft) => {
  stored.appLinkEventData.write({ path, params: { result: 'ok' } });
  const service = requests(true);
  // The second call is queued behind the first and finds the link already taken, so nothing is
  // logged twice.
  await Promise.all([service.handleWaiting(), service.handleWaiting()]);
  expect(log).toEqual(expected);
  expect(stored.appLinkEventData.read() !== undefined).toBe(isLeft);
});
