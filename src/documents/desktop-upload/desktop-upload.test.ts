/*
 * Tests the countdown of the one-time code with fake timers, which move the clock and the interval
 * together. Handlers bound to `requestCode` stand for the server and either deliver the next code
 * or stay silent.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DesktopUploadViewModel } from './desktop-upload-view-model';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('the next code waits until the shown one has ended; without one the screen waits', () => {
  const viewModel = new DesktopUploadViewModel('martha');
  const asked = vi.fn(() => viewModel.setVerificationCode('222222'));
  viewModel.bind('requestCode', asked);
  const shown = () => [viewModel.verificationCode, viewModel.expireSeconds, viewModel.loading];
  expect(shown()).toEqual([0, 30, true]);
  viewModel.setVerificationCode('111111');
  // After 26 seconds 4 are left, one more than `ASK_BEFORE`. The request comes at 27, and its code
  // waits until 30.
  vi.advanceTimersByTime(26_000);
  expect(asked).not.toHaveBeenCalled();
  vi.advanceTimersByTime(3000);
  expect(shown()).toEqual(['111111', 1, false]);
  vi.advanceTimersByTime(1000);
  expect(shown()).toEqual(['222222', 30, false]);

  // From here on no next code comes, so the end of this one brings back the loading state.
  asked.mockImplementation(() => {});
  vi.advanceTimersByTime(30_000);
  expect(shown()).toEqual([0, 30, true]);
  viewModel.setVerificationCode('333333');
  vi.advanceTimersByTime(1000);
  expect(shown()).toEqual(['333333', 29, false]);
  viewModel.dispose();
  vi.advanceTimersByTime(5000);
  expect(viewModel.expireSeconds).toBe(29);
});

test.each([
  ['before the next one came', 0],
  ['while the next one waited', 28],
])('a code that ended while the phone slept isn’t shown any more: %s', (_, awake) => {
  const viewModel = new DesktopUploadViewModel('martha');
  const asked = vi.fn();
  viewModel.bind('requestCode', asked);
  viewModel.setVerificationCode('111111');
  vi.advanceTimersByTime(awake * 1000);
  if (awake) viewModel.setVerificationCode('222222');
  // Drops the request made at second 27 when `awake` is 28.
  asked.mockClear();
  // Moves the clock without running the interval, as sleep does. The waiting code would have ended
  // at second 60, so it is skipped too.
  vi.setSystemTime(Date.now() + 60_000);
  vi.advanceTimersByTime(1000);
  expect([viewModel.verificationCode, viewModel.loading, asked.mock.calls.length]).toEqual([0, true, 1]);
  viewModel.dispose();
});
