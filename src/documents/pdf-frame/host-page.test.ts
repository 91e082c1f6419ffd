/*
 * Checks two things against a stubbed parent window: which message `explain` passes on for each
 * kind of error, and that `mergePages` allows enough time for a slow line.
 */
import { expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { MissingFileError } from '../../shell/helpers/missing-file';
import { hostPage } from './host-page';

test.each([
  ['the line is gone, and with it what a save needs', new MissingFileError('the font'), 'The line'],
  ['the viewer itself fails', new TypeError('undefined is no page'), 'A fault'],
  ['the home page says why', 'You are offline', 'You are offline'],
])('a patient who signs reads the truth when %s', (_when, error, text) => {
  // Distinct texts show which branch of `explain` was taken. A plain string bypasses both and
  // arrives unchanged.
  Object.assign(texts, { timeoutMessage: 'The line', generalError: 'A fault' });
  const showMessage = vi.fn();
  vi.stubGlobal('window', { parent: { showMessage, trackError() {} } });
  hostPage.explain(error);
  expect(showMessage.mock.calls).toEqual([[text]]);
});

test('a scan can be signed on a line of 600 kilobits a second', async () => {
  const [page, whole, lineSpeed] = [1_000_000, 3_000_000, 75_000];
  const postJSON = vi.fn(async () => ({ file: '' }));
  vi.stubGlobal('window', { parent: { vemo: { getUserPrivateKey() {}, server: { postJSON } } } });
  const request = { customFile: 'x'.repeat(page), imageId: 'i1', pagesCount: 2, pagesNumbers: [1] };
  await hostPage.mergePages(request, whole);
  const [, , { timeout }] = postJSON.mock.lastCall as unknown as [string, object, { timeout: number }];
  // The time-out is 10,000 + 4,000,000 / 50 = 90,000 ms, so 90 seconds against about 53 for
  // sending the page and receiving the whole document.
  expect(timeout / 1000).toBeGreaterThan((page + whole) / lineSpeed);
});
