/*
 * Runs the popup queue against a real `WindowService` under fake timers, so that display times and
 * pauses pass at once. `start` builds both services anew for each test, and its `title` reads the
 * notice on the page, or undefined if there is none. Time is advanced asynchronously, because Vue
 * calls the watcher of `isWindowOpened` in a microtask.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { PopupService } from './popup-service';
import { WindowService } from './window-service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const start = () => {
  const windowService = new WindowService();
  const service = new PopupService(fakeServices({ windowService }));
  const show = (...titles: string[]) => {
    for (const title of titles) service.show({ title, text: '' });
  };
  return { windowService, service, show, title: () => (service.current?.viewModel as { title?: string })?.title };
};

test('the newest notice comes next, each for two seconds', async () => {
  const { show, title } = start();
  show('a', 'b', 'c');
  const seen: unknown[] = [];
  for (let step = 0; step < 4; step++) {
    seen.push(title());
    await vi.advanceTimersByTimeAsync(2000);
  }
  expect(seen).toEqual(['a', 'c', 'b', undefined]);
});

test('a notice stays while it is held, and goes at once when dismissed', async () => {
  const { service, show, title } = start();
  show('a', 'b');
  service.hold();
  await vi.advanceTimersByTimeAsync(9000);
  expect(title()).toBe('a');
  service.dismiss();
  expect(title()).toBe('b');
});

test('notices wait until no window is open', async () => {
  const { windowService, show, title } = start();
  windowService.showMessage('1');
  windowService.showMessage('2');
  show('a');
  // Closing the first window only brings up the second: one timer sets `isWindowOpened` to false
  // and back to true before the watcher runs, so `a` keeps waiting.
  for (const expected of [undefined, 'a']) {
    expect(title()).toBeUndefined();
    windowService.confirmModalView();
    await vi.advanceTimersByTimeAsync(500);
    expect(title()).toBe(expected);
  }
});
