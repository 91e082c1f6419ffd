/*
 * Checks the headers that `fetchApi` sends, how it reads replies, and which error code each kind
 * of failure gets. One client serves all tests, while `fetch` and `localStorage` are replaced
 * before each test. This works because the client looks them up when it sends a request, not when
 * it is created.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { FetchClient } from './fetch-client';

const fetched = vi.fn<typeof fetch>();
/**
 * Read again for each request, so a test can change it between two calls.
 */
let token: string | null;

beforeEach(() => {
  token = 'token';
  vi.stubGlobal('fetch', fetched.mockReset());
  vi.stubGlobal('localStorage', { getItem: () => token });
});
afterEach(() => vi.useRealTimers());

/**
 * `fetchApi` can be taken out of the object because it is an arrow function in a field. An
 * ordinary method would lose its `this`.
 */
const { fetchApi } = new FetchClient(
  fakeServices({
    site: { apiRoot: '/api/v1/' },
    user: { getUserPrivateKey: () => 'secret', recognized: async () => {} },
  }),
);

const json = (body: unknown, status = 200) =>
  new Response(JSON.stringify(body), { status, headers: { 'Content-Type': 'application/json' } });

test('headers can be added, replaced and left out', async () => {
  fetched.mockImplementation(async () => json({}));
  await fetchApi('x');
  await fetchApi('x', { headers: { 'Content-Type': null, 'Accept-Language': 'de' }, addPrivateKey: true });
  token = null;
  await fetchApi('x');
  const defaults = { 'Accept-Language': 'en', Accept: 'application/json', 'Cache-Control': 'no-cache' };
  const type = { 'Content-Type': 'application/json' };
  expect(fetched.mock.calls.map(([url, options]) => [url, options!.headers])).toEqual([
    ['/api/v1/x', { ...defaults, ...type, 'X-Vemora-Session': 'token' }],
    ['/api/v1/x', { ...defaults, 'Accept-Language': 'de', 'X-Vemora-Session': 'token', 'X-Vemora-User-Key': 'secret' }],
    ['/api/v1/x', { ...defaults, ...type }],
  ]);
});

// A `Response` made from a string gets a text type by itself, which is why "done" isn't parsed as
// JSON.
test.each<[string, Response, unknown]>([
  ['a record', json({ a: 1 }), { a: 1 }],
  ['a text', new Response('done'), 'done'],
  ['nothing', new Response(null, { status: 204 }), undefined],
])('%s is read as such', async (_case, reply, value) => {
  fetched.mockResolvedValue(reply);
  expect(await fetchApi('x')).toEqual(value);
});

// The server's own code takes precedence over the one for the status. For the 500, the JSON string
// "trace" has no `message`, and since it isn't sent as text, the empty status text is used.
test.each<[string, Response, object]>([
  ['400 with a message', json({ message: 'Too young' }, 400), { code: 'apiError', message: 'Too young' }],
  ['400 with a text', new Response('Too young', { status: 400 }), { code: 'apiError', message: 'Too young' }],
  ['401', json(null, 401), { code: 'sessionExpiredError' }],
  ['a code of the server', json({ code: 'locked' }, 401), { code: 'locked' }],
  ['500', json('trace', 500), { code: 'serverError', message: '' }],
])('%s', async (_case, reply, error) => {
  fetched.mockResolvedValue(reply);
  await expect(fetchApi('x')).rejects.toMatchObject({ name: 'RestClientError', reply, ...error });
});

test('transport failures, and what is no JSON request', async () => {
  fetched.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await expect(fetchApi('x')).rejects.toMatchObject({ code: 'networkError', message: 'Failed to fetch' });

  vi.useFakeTimers();
  fetched.mockImplementation(
    (_url, init) =>
      new Promise((_, reject) => init!.signal!.addEventListener('abort', () => reject(new Error('aborted')))),
  );
  // The expectation is attached before the clock moves, so the rejection is handled when it
  // occurs.
  const slow = expect(fetchApi('x')).rejects.toMatchObject({ code: 'timeoutError' });
  await vi.advanceTimersByTimeAsync(10_000);
  await slow;

  // Forgets the calls above, so that the last check counts just the request with the wrong
  // "Accept" header.
  fetched.mockClear();
  await expect(fetchApi('x', { headers: { Accept: 'text/html' } })).rejects.toThrow('only with api endpoints');
  expect(fetched).not.toHaveBeenCalled();
});
