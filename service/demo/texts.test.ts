/*
 * Checks how `daysAgo` treats an hour that is still to come today.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { daysAgo } from './texts';

afterEach(() => void vi.useRealTimers());

test('what was in the evening five days ago was then, also for whoever looks in the morning', () => {
  vi.useFakeTimers({ now: new Date(2030, 0, 20, 10), toFake: ['Date'] });
  const at = (day: number, hour: number) => new Date(2030, 0, day, hour).toISOString();
  // At ten o'clock, 19:00 today becomes the 19th, but 19:00 five days ago stays on the 15th.
  expect([daysAgo(5, 19), daysAgo(0, 8), daysAgo(0, 19)]).toEqual([at(15, 19), at(20, 8), at(19, 19)]);
});
