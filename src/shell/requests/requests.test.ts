/*
 * Runs `Requests` against a stubbed `fetch` and checks which headers leave, how failures turn into
 * texts for the user, and in which order the waits end. Time is faked, so a time-out passes when a
 * test advances the clock. The tests share the mock `fetched` and the promise `confirmed`, which
 * are both set anew before each test. A test first decides what `fetch` answers and whether
 * `confirmed` is still open, then sends, then moves the clock or resolves the promise and looks at
 * the recorded calls.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { config } from '../../config';
import { texts } from '../../localization';
import { fakeServices } from '../fake-services';
import { wait } from '../helpers/wait';
import type { Address, ApiRoot } from './operations';
import { untilSettled } from './request-error';
import { type RequestOptions, Requests } from './requests';

const fetched = vi.fn<typeof fetch>();

beforeEach(() => {
  vi.useFakeTimers();
  // Already resolved, so that `recognized()` holds nothing up unless a test puts an open promise
  // here before it sends.
  confirmed = Promise.resolve();
  // Gives the same value for whichever key is read, so a stored session reads as "token". Writes
  // are dropped.
  const items = { getItem: () => 'token', setItem: () => {} };
  // The reset also forgets the calls of the previous test. The reply is created per call, because
  // the body of a `Response` can be read only once.
  vi.stubGlobal(
    'fetch',
    fetched.mockReset().mockImplementation(async () => new Response('{}')),
  );
  // A `URL` has the `href` and `origin` that the code reads from `location`. The host differs from
  // that of `site.root`, so both origins that count as the own site are covered.
  vi.stubGlobal('location', new URL('https://app.example/m/?desktop=1'));
  vi.stubGlobal('localStorage', items);
  vi.stubGlobal('sessionStorage', items);
  vi.stubGlobal('vemoraBuildVersion', '1.2');
  // Four different texts, so that a test can tell which branch of `failureText` was taken.
  // `afterEach` doesn't undo this assignment.
  Object.assign(texts, {
    offlineModeMessage: 'offline',
    timeoutMessage: 'too slow',
    sessionExpiredError: 'sign in again',
    serverErrorMessage: 'server error',
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** resolves when the service has confirmed the user of the session */
let confirmed: Promise<void>;

interface Setting {
  isNativeShell?: boolean;
  /** id of the family member shown */
  member?: string;
  /**
   * Called when a change for a given `person` is answered after its time-out.
   */
  catchUp?: () => Promise<void>;
  /**
   * Called instead of `catchUp` when the late request named no `person`.
   */
  onConnected?: () => Promise<void>;
}

/**
 * Builds a sender with just the services that the requests touch. On the phone the API root is a
 * full address on the service's host. On the web it is a path, which resolves against the page's
 * own host.
 */
function requests({ catchUp, isNativeShell = false, member, onConnected }: Setting = {}): Requests {
  const apiRoot: ApiRoot = `${isNativeShell ? 'https://service.example' : ''}/api/v1/`;
  return new Requests(
    fakeServices({
      page: { isNativeShell },
      pageLife: { catchUp, onConnected },
      site: { root: 'https://service.example', apiRoot, apiUrl: (path) => (apiRoot + path) as Address },
      user: { getUserPrivateKey: () => 'secret', recognized: () => confirmed },
      activeProfileService: { getId: () => member ?? null, isMainProfileActive: () => !member },
    }),
  );
}

test('a change that waits for the user stays with the person whom it was made for', async () => {
  let confirm = () => {};
  confirmed = new Promise((resolve) => {
    confirm = resolve;
  });
  let active = 'child';
  const sender = new Requests(
    fakeServices({
      page: { isNativeShell: false },
      site: { root: 'https://service.example', apiRoot: '/api/v1/', apiUrl: (path) => `/api/v1/${path}` },
      user: { id: 'u1', recognized: () => confirmed },
      activeProfileService: { getId: () => active },
    }),
  );
  // `ajax` runs synchronously up to its first `await`, so the person is already fixed when the
  // next line switches the member.
  const sent = [sender.postJSON('condition', {})];
  active = 'u1';
  sent.push(sender.postJSON('condition', {}));
  // Switches back before the wait ends. If the person were looked up after the wait, both requests
  // would carry "child".
  active = 'child';
  confirm();
  await Promise.all(sent);
  const people = fetched.mock.calls.map(([, init]) => (init!.headers as Record<string, string>)['X-Vemora-Profile']);
  // The second is undefined because "u1" is the user's own id, for which the profile header is
  // left out.
  expect(people).toEqual(['child', undefined]);
});

const sentHeaders = () => fetched.mock.lastCall![1]!.headers;

const version = { 'X-Vemora-Version': '1.2' };
const session = { 'X-Vemora-Session': 'token' };
const key = { 'X-Vemora-User-Key': 'secret' };
const profile = { 'X-Vemora-Profile': 'child' };
const native = { isNativeShell: true };

// The headers are compared as a whole, so one too many fails as well. The address "/user-data" is
// on the own site but not below the API root, so it gets the session without the version. The
// foreign host begins with the same characters as the service's, but its origin differs, so it
// gets nothing, even with `addPrivateKey`. The form has no content type here, because `fetch` has
// to add the boundary itself.
test.each<[string, Setting, Address, RequestOptions, object]>([
  ['the web', {}, 'feedback', {}, version],
  ['the phone', native, 'feedback', {}, { ...session, ...version }],
  ['the phone, outside the API', native, 'https://service.example/user-data', {}, session],
  ['a foreign host', native, 'https://service.example.evil.example/api/v1/x', { addPrivateKey: true }, {}],
  ['a family member', { member: 'child' }, 'profile/all', {}, { ...version, ...profile }],
  ['messages of a family member', { member: 'child' }, 'message/all', {}, version],
  ['a new message', { member: 'child' }, 'newMessage', { addPrivateKey: true }, { ...key, ...version }],
  [
    'a record',
    {},
    'image',
    { method: 'POST', body: {} },
    { 'Content-Type': 'application/json; charset=utf-8', ...version },
  ],
  ['a form', {}, 'image', { method: 'POST', body: new FormData() }, version],
])('%s sends exactly its headers', async (_case, setting, url, options, headers) => {
  await requests(setting).ajax(url, options);
  expect(sentHeaders()).toEqual(headers);
});

test('who has signed out asks for no messages any more: without the key they would be refused', async () => {
  let comeBack = () => {};
  const isBack = new Promise<void>((resolve) => {
    comeBack = resolve;
  });
  let privateKey: string | undefined;
  const sender = new Requests(
    fakeServices({
      page: { isNativeShell: false },
      site: { root: 'https://service.example', apiRoot: '/api/v1/', apiUrl: (path) => `/api/v1/${path}` },
      user: { getUserPrivateKey: () => privateKey, recognized: async () => {} },
      userStart: { untilKeyIsBack: () => isBack },
      activeProfileService: { getId: () => null },
    }),
  );
  const answer = sender.getJSON('share/all', { addPrivateKey: true });
  await vi.advanceTimersByTimeAsync(1000);
  expect(fetched).not.toHaveBeenCalled();
  // The key must be there before the wait ends, because the headers are built right after it.
  // Otherwise the request would leave without the key.
  privateKey = 'secret';
  comeBack();
  await answer;
  expect(sentHeaders()).toMatchObject(key);
});

test('a special user has a session of the page, for the own site alone', async () => {
  vi.stubGlobal('specialUserData', { sessionCookie: 'special' } satisfies typeof config.specialUserData);
  await requests().ajax('https://service.example/user-data');
  expect(sentHeaders()).toEqual({ 'X-Vemora-Session': 'special' });
  // The object is still truthy but has no session, so the header falls back to the stored one,
  // which reads as "token".
  vi.stubGlobal('specialUserData', {});
  await requests().ajax('https://service.example/user-data');
  expect(sentHeaders()).toEqual(session);
  await requests().ajax('https://other.example/');
  expect(sentHeaders()).toEqual({});
});

// The last row has status 200: the reply arrived, but parsing it failed, so it gets the general
// text and keeps the raw reply. An empty 400 has no text to show, and a page isn't meant for the
// user, so both get the general text too.
test.each<[string, () => Promise<Response>, object]>([
  ['no connection', () => Promise.reject(new TypeError('Failed to fetch')), { message: 'offline', status: 0 }],
  ['400', async () => new Response('Too young', { status: 400 }), { message: 'Too young', status: 400 }],
  ['an empty 400', async () => new Response('', { status: 400 }), { message: 'server error', status: 400 }],
  ['a gateway’s 400', async () => new Response('<!DOCTYPE html>', { status: 400 }), { message: 'server error' }],
  ['401', async () => new Response('', { status: 401 }), { message: 'sign in again', status: 401 }],
  ['500', async () => new Response('trace', { status: 500 }), { message: 'server error', replyText: 'trace' }],
  ['no JSON', async () => new Response('<html>'), { message: 'server error', status: 200, replyText: '<html>' }],
])('%s gives its text', async (_case, answer, error) => {
  fetched.mockImplementation(answer);
  await expect(requests().getJSON('image')).rejects.toMatchObject(error);
});

test('a request is given up after its time, or when its caller wants', async () => {
  // This `fetch` ends only through its signal, so each rejection below comes from a time limit or
  // from the caller.
  fetched.mockImplementation(
    (_url, init) =>
      new Promise((_, reject) => init!.signal!.addEventListener('abort', () => reject(new Error('aborted')))),
  );
  const ends = vi.fn();
  requests().getJSON('image').catch(ends);
  requests().getJSON('image', { timeout: 20_000 }).catch(ends);
  const caller = new AbortController();
  const cancelled = requests().getJSON('image', { signal: caller.signal });
  caller.abort();
  // An abort by the caller isn't a time-out, so the text is the one for a missing connection.
  await expect(cancelled).rejects.toMatchObject({ message: 'offline', status: 0 });
  // The default limit is 10,000 ms: nothing has ended after 9,999, and one more millisecond ends
  // the first request. The second has its own limit of 20,000 and ends after 10,000 more.
  await vi.advanceTimersByTimeAsync(9_999);
  expect(ends).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(ends.mock.calls).toMatchObject([[{ message: 'too slow' }]]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(ends).toHaveBeenCalledTimes(2);
});

// The numbers are the time at which `settled` resolves and the number of `catchUp` calls. `fetch`
// answers after 25,000 ms. A success or a refusal is final, so the wait ends there. A lost line
// leaves the outcome open, so the wait lasts `LATEST_ARRIVAL` beyond the time-out: 10,000 + 30,000
// = 40,000.
test.each<[string, () => Promise<Response>, number, number]>([
  ['is done after all', async () => new Response('{}'), 25_000, 1],
  ['is refused', async () => new Response('', { status: 400 }), 25_000, 0],
  ['loses its line', () => Promise.reject(new TypeError('Failed to fetch')), 40_000, 0],
])('a slow change that %s is told as failed in time, and what comes next waits for its end', async (...row) => {
  const [, answer, end, news] = row;
  fetched.mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 25_000)).then(answer));
  const [failed, settled, catchUp] = [vi.fn(), vi.fn(), vi.fn()];
  requests({ catchUp })
    .ajax('condition', { method: 'POST', person: 'u1' })
    .catch((error) => {
      failed(String(error));
      return untilSettled(error).then(settled);
    });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(failed.mock.calls).toEqual([['too slow']]);
  // Stops one millisecond before the end: for 25,000, the clock goes from 10,000 by 14,999 to
  // 24,999.
  await vi.advanceTimersByTimeAsync(end - 10_001);
  expect(settled).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect([settled.mock.calls.length, catchUp.mock.calls.length]).toEqual([1, news]);
});

test('a slow question is no news: a screen that asks again with each would do so for ever', async () => {
  fetched.mockImplementation(() => wait(12_000).then(() => new Response('{}')));
  const [catchUp, onConnected] = [vi.fn(), vi.fn()];
  // Without a `person`, the late reply at 12,000 ms leads to `onConnected`. The time-out at 10,000
  // is expected and is swallowed below.
  requests({ catchUp, onConnected })
    .postJSON('searchDoctors', {})
    .catch(() => {});
  await vi.advanceTimersByTimeAsync(12_000);
  expect([catchUp.mock.calls.length, onConnected.mock.calls.length]).toEqual([0, 1]);
});

test('a large file has as long as it needs, until nothing arrives any more', async () => {
  fetched.mockImplementation(async (_url, init) => {
    let seconds = 0;
    const pull = async (file: ReadableStreamDefaultController) => {
      await new Promise((resolve) => setTimeout(resolve, 9000));
      // Just under the limit of 10 seconds, so each part arrives in time to restart it.
      seconds += 9;
      // Parts of one byte come at 9, 18, up to 81 seconds, which makes the 9 bytes expected below.
      // At 90 seconds "whole" closes. "half" stays open without data, so its limit runs out about
      // 10 seconds after the last part.
      if (seconds < 90) file.enqueue(new Uint8Array([seconds]));
      else if (_url.toString().endsWith('whole')) file.close();
    };
    // A `Response` made by hand knows nothing of the request's signal, so the stream has to fail
    // by itself on an abort.
    const start = (file: ReadableStreamDefaultController) =>
      init!.signal!.addEventListener('abort', () => file.error(new Error('aborted')));
    return new Response(new ReadableStream({ start, pull }));
  });
  const files = ['whole', 'half'].map((name) => requests().ajax<Blob>(`image/${name}`, { reply: 'blob' }));
  const ends = Promise.allSettled(files);
  await vi.advanceTimersByTimeAsync(120_000);
  expect(await ends).toMatchObject([{ value: { size: 9 } }, { reason: { message: 'too slow' } }]);
});

test('a text reply needs no JSON', async () => {
  fetched.mockResolvedValue(new Response('"2024-01-05"'));
  // The quotation marks stay, which shows that the reply wasn't parsed.
  await expect(requests().ajax('image', { method: 'DELETE', reply: 'text' })).resolves.toBe('"2024-01-05"');
});

test.each(['text', 'blob'] as const)('a page in place of a %s is no answer of the service', async (reply) => {
  fetched.mockImplementation(async () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } }));
  await expect(requests().ajax('image', { reply })).rejects.toMatchObject({ message: 'server error' });
  // The same page is accepted here, because this address lies outside the API, where a page can be
  // a proper reply.
  await expect(requests().ajax('https://service.example/logout', { reply })).resolves.toBeDefined();
});

test('a read leaves at once and a change only when it is clear whose session it is; neither answers before', async () => {
  let confirm!: () => void;
  confirmed = new Promise((resolve) => {
    confirm = resolve;
  });
  const answered = vi.fn();
  void requests().getJSON('condition/all').then(answered);
  void requests().postJSON('condition', {}).then(answered);
  await vi.advanceTimersByTimeAsync(1);
  // The read has left but holds its reply back, and the change hasn't been sent at all.
  expect([fetched.mock.calls.map(([url]) => url), answered.mock.calls.length]).toEqual([['/api/v1/condition/all'], 0]);
  confirm();
  await vi.advanceTimersByTimeAsync(1);
  expect([fetched.mock.calls.length, answered.mock.calls.length]).toEqual([2, 2]);
});
