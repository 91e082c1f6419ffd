/*
 * Checks how `fetchFirst` uses a response that the page requested early. `ask` puts such a
 * response under the global `firstAnswers`, and `answer` reads the text that comes back: 'asked
 * early' shows that the stored response was used, 'asked now' that the mocked `fetch` was called.
 * Both globals are removed after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fetchFirst, forgetFirstAnswers } from './first-answers';

const fetched = vi.fn<typeof fetch>(async () => new Response('asked now'));
const giveUp = vi.fn();
const request = { headers: { 'X-Vemora-Version': '1.2' } };

/** Simulates a page that has already requested the directory. */
function ask(response: Promise<Response>) {
  // The key has to be built exactly as in `fetchFirst`, from the address and the headers as JSON.
  // Otherwise the entry would never be found.
  vi.stubGlobal('firstAnswers', { [`/directory${JSON.stringify(request.headers)}`]: { response, giveUp } });
}
const answer = async (address: string, init: RequestInit = request) => (await fetchFirst(address, init)).text();

beforeEach(() => {
  vi.stubGlobal('fetch', fetched);
  fetched.mockClear();
});
afterEach(() => vi.unstubAllGlobals());

test('the same request takes the answer once, and any other asks', async () => {
  ask(Promise.resolve(new Response('asked early')));
  expect(await answer('/directory', { headers: { 'X-Vemora-Session': 'of somebody else' } })).toBe('asked now');
  expect(await answer('/directory?countryCode=bg')).toBe('asked now');
  expect([await answer('/directory'), await answer('/directory')]).toEqual(['asked early', 'asked now']);
});

test('what failed early is asked again', async () => {
  ask(Promise.reject(new TypeError('Failed to fetch')));
  expect(await answer('/directory')).toBe('asked now');
});

test('nobody waits longer for it than for other answers', async () => {
  ask(new Promise(() => {}));
  const controller = new AbortController();
  // Not awaited, because neither this response nor the promise from `fetchFirst` ever settles.
  void fetchFirst('/directory', { ...request, signal: controller.signal });
  controller.abort();
  expect(giveUp).toHaveBeenCalledOnce();
});

test('after the start it is old', async () => {
  ask(Promise.resolve(new Response('asked early')));
  forgetFirstAnswers();
  expect(await answer('/directory')).toBe('asked now');
});
