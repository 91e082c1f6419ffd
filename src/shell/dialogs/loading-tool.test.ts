/*
 * Checks when the overlays for slow reads and saves come and go, what they cover, and which
 * deletions are announced. `after` and `fail` build work that ends or fails at a chosen time of
 * the fake clock, and `shownAt` samples an overlay while that clock moves on. Tests change `open`
 * to simulate views that open and close during a save.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { computed } from 'vue';
import { texts } from '../../localization';
import type { View } from '../../toolkit';
import { fakeServices } from '../fake-services';
import { LoadingTool } from './loading-tool';

const trackError = vi.fn();
const element = {} as Element;
let tool: LoadingTool;
/** names of the open views, the uppermost first */
let open: string[];

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(texts, { saving: 'Saving...', deleting: 'Deleting...' });
  open = ['form', 'list'];
  const views = Object.fromEntries(['form', 'list', 'call', 'thread'].map((id) => [id, { id } as View]));
  tool = new LoadingTool(
    fakeServices({
      app: { view: () => views[open[0]!] },
      reports: { trackError },
      sectionService: { getOpenViews: () => open.map((id) => `#${id}`) },
    }),
  );
});
afterEach(() => void vi.useRealTimers());

/**
 * The clock runs from the call of `after`, so the tables wrap each call in a function that the
 * test starts. An error thrown inside a timer wouldn't reach the promise, so it is caught and
 * passed to `reject`.
 */
const after = <Value>(duration: number, act: () => Value) =>
  new Promise<Value>((resolve, reject) =>
    setTimeout(() => {
      try {
        resolve(act());
      } catch (error) {
        reject(error);
      }
    }, duration),
  );
const fail = () => {
  throw new Error('failed');
};

/** Returns the first and the last time, in steps of 50 ms, at which `read` returns something. */
async function shownAt(read: () => unknown, end = 600) {
  const times: number[] = [];
  // Samples before moving the clock. A read of 300 ms whose overlay appears at 200 is thus seen at
  // 200 and 250, and no longer at 300.
  for (let time = 0; time <= end; time += 50) {
    if (read()) times.push(time);
    await vi.advanceTimersByTimeAsync(50);
  }
  return [times[0], times.at(-1)];
}

// Overlays of reads appear after 200 ms and stay while a failure is being shown: 300 ms of reading
// and 200 ms of showing end at 500, so the last sample is 450. A read that fails at 100 never gets
// an overlay, however long its failure takes to show.
test.each<[string, () => unknown, (number | undefined)[]]>([
  ['a fast read', () => tool.guardSlowRead(after(150, () => 1)), [undefined, undefined]],
  ['a slow read', () => tool.guardSlowRead(after(300, () => 1)), [200, 250]],
  ['a slow read that fails', () => tool.guardSlowRead(after(300, fail)), [200, 250]],
  [
    'a slow read whose failure is being shown',
    () => tool.guardSlowReadForElement(element, 'general', after(300, fail), () => after(200, () => 1)),
    [200, 450],
  ],
  [
    'a slow read whose failure cannot be shown',
    () => tool.guardSlowReadForElement(element, 'general', after(300, fail), fail),
    [200, 250],
  ],
  [
    'a fast failure that is shown for long',
    () => tool.guardSlowReadForElement(element, 'general', after(100, fail), () => after(400, () => 1)),
    [undefined, undefined],
  ],
])('%s', async (_kind, start, times) => {
  start();
  expect(await shownAt(() => tool.overlays.general.isShown)).toEqual(times);
});

test('a failure that could not be shown is reported', async () => {
  // `fail` throws while the failure is being shown, and its error is the one reported, not
  // "offline".
  tool.guardSlowReadForElement(element, 'list', Promise.reject(new Error('offline')), fail);
  await vi.runAllTimersAsync();
  expect(trackError).toHaveBeenCalledWith(new Error('failed'));
});

test('a read covers its element with further classes, then lets go of it', async () => {
  tool.guardSlowReadForElement(
    element,
    'list narrow  top',
    after(300, () => 1),
  );
  await vi.advanceTimersByTimeAsync(200);
  expect(tool.overlays.list).toEqual({ isShown: true, container: element, extraClasses: 'narrow top' });
  await vi.advanceTimersByTimeAsync(100);
  expect(tool.overlays.list).toEqual({ isShown: false, container: undefined, extraClasses: '' });
});

test.each<[string, () => Promise<unknown>, (number | undefined)[]]>([
  ['a fast save', () => tool.guardSlowSave(after(50, () => 1)), [undefined, undefined]],
  ['a slow save', () => tool.guardSlowSave(after(500, () => 1)), [100, 450]],
  ['a slow deletion that fails', () => tool.guardSlowDelete(after(500, fail)), [100, 450]],
])('%s', async (_kind, start, times) => {
  // Saves pass their failure on to the caller. The handler is attached before the clock moves,
  // since the rejection would otherwise go unhandled.
  const work = start().catch(() => 'told the caller');
  expect(await shownAt(() => tool.savingLabel)).toEqual(times);
  expect(await work).toBeTruthy();
});

test('only a real deletion is announced as one', async () => {
  // A result of `false` means that nothing was deleted. The last call resolves with `undefined`
  // and still counts, so a test for falsy values would be wrong here.
  await tool.guardSlowDelete(Promise.resolve(false));
  await tool.guardSlowDelete(Promise.reject(new Error('offline'))).catch(() => {});
  expect(tool.told.count).toBe(0);
  await tool.guardSlowDelete(Promise.resolve());
  expect(tool.told).toEqual({ count: 1, text: 'Deleted' });
});

test('the first save that ends hides the overlay for all', async () => {
  void tool.guardSlowSave(after(800, () => 1));
  void tool.guardSlowDelete(after(300, () => 1));
  await vi.advanceTimersByTimeAsync(299);
  // The label is that of the deletion, which started last. When it ends at 300 ms, the overlay
  // goes although the save runs until 800.
  expect(tool.savingLabel).toBe('Deleting...');
  await vi.advanceTimersByTimeAsync(1);
  expect(tool.savingLabel).toBeUndefined();
});

test('a save covers its form and what lies beneath, but neither a call over it nor the conversation of a notice', async () => {
  void tool.guardSlowSave(after(800, () => 1));
  await vi.advanceTimersByTimeAsync(200);
  // The uppermost view decides, by whether it was open when the save began. The list is covered
  // once the form has closed, but a thread opened since is not, even with the list beneath it.
  const isShown = [['form', 'list'], ['call', 'form', 'list'], ['form', 'list'], ['list'], ['thread', 'list']].map(
    (views) => {
      open = views;
      return tool.isSavingShown;
    },
  );
  expect(isShown).toEqual([true, false, true, true, false]);
});

test('what is saved in a view that has opened meanwhile covers it at once', async () => {
  const isShown = computed(() => tool.isSavingShown);
  void tool.guardSlowSave(after(800, () => 1));
  await vi.advanceTimersByTimeAsync(200);
  open = ['thread', 'list'];
  expect(isShown.value).toBe(false);
  // `open` is a plain variable that `computed` can't track, so it is this second save that has to
  // make the cached value update. The clock doesn't move in between: the overlay is already up and
  // needs no new delay.
  void tool.guardSlowSave(after(800, () => 1));
  expect(isShown.value).toBe(true);
});
