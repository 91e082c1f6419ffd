// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { missingFile } from '../helpers/missing-file';
import { NewVersion } from './new-version';

const pageWith = (file: string) => `<script type="module" crossorigin src="/m/assets/${file}.js"></script>`;

// Happy DOM doesn't load the script in the test's markup, and must not report that as an error.
Object.assign((globalThis as unknown as { happyDOM: { settings: object } }).happyDOM.settings, {
  handleDisabledFileLoadingAsSuccess: true,
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

interface Moment {
  /** HTML of the page that the site returns now */
  site?: string;
  isHeld?: boolean;
  /** age of the page in milliseconds */
  age?: number;
  /** milliseconds from the user's press to the request for the missing file; negative if the press comes after the
   *  request */
  sincePress?: number;
}

/** Milliseconds from the request for the missing file to its failure, on a slow connection. */
const ANSWER_TIME = 8000;

test.each<[string, Moment, string]>([
  ['a step in an old page', {}, 'loaded anew'],
  ['a step that would lose something', { isHeld: true }, 'asked'],
  ['a step in a page that has just come', { age: 20_000 }, 'asked'],
  ['what is fetched ahead', { sincePress: 20_000 }, 'failed'],
  ['what is pressed while it is fetched ahead', { sincePress: -3000 }, 'loaded anew'],
  ['a file that the same version lacks', { site: pageWith('home-1') }, 'failed'],
  ['a page of a network that wants a sign-in', { site: '<h1>Welcome</h1>' }, 'failed'],
])('%s: %s', async (_step, { site = pageWith('home-2'), isHeld = false, age = 90_000, sincePress = 100 }, outcome) => {
  document.body.innerHTML = pageWith('home-1');
  vi.stubGlobal('fetch', async () => new Response(site));
  const askedAt = age - ANSWER_TIME;
  const clock = vi.spyOn(performance, 'now').mockReturnValue(askedAt - sincePress);
  const reload = vi.fn();
  new NewVersion(() => isHeld, reload).follow();
  document.body.click();
  clock.mockReturnValue(age);

  const isExplained = vi.fn();
  // One press needs two files, and both are missing. The user must be asked only once.
  void Promise.any([missingFile.explain!(askedAt), missingFile.explain!(askedAt)]).then(isExplained);
  await vi.waitFor(() => {
    const [asked, ...others] = document.querySelectorAll('dialog');
    expect(others).toEqual([]);
    const seen = reload.mock.calls.length ? 'loaded anew' : asked ? 'asked' : isExplained.mock.calls.length && 'failed';
    expect(seen).toBe(outcome);
  });
  expect(isExplained).toHaveBeenCalledTimes(outcome === 'failed' ? 1 : 0);
});

test('who stays is asked once for a step, and not for what is fetched after it', async () => {
  document.body.innerHTML = pageWith('home-1');
  vi.stubGlobal('fetch', async () => new Response(pageWith('home-2')));
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000);
  new NewVersion(
    () => true,
    () => {},
  ).follow();
  document.body.click();
  const first = missingFile.explain!(1000);
  await vi.waitFor(() => expect(document.querySelector('dialog')).not.toBeNull());
  clock.mockReturnValue(3000);
  document.querySelector<HTMLElement>('dialog button')!.click();
  const answers = [await first, await missingFile.explain!(1500), await missingFile.explain!(3500)];
  expect(answers).toEqual([true, true, false]);
});
