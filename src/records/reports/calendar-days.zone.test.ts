/*
 * Checks that the day number rises at local midnight, while a whole day needs 24 hours by the
 * clock.
 */
import { expect, test } from 'vitest';
import { dayNumber, wholeDays } from './calendar-days';

// Summer time in New York begins on 8 March 2026 and ends on 1 November 2026.
process.env.TZ = 'America/New_York';

test.each([
  ['in the evening it is tomorrow elsewhere', '2026-01-05T08:00', '2026-01-05T21:00', 0, 0],
  ['a night', '2026-01-05T21:00', '2026-01-06T08:00', 1, 0],
  ['a day of 23 hours', '2026-03-07T21:00', '2026-03-08T21:00', 1, 1],
  ['a day of 25 hours', '2026-10-31T12:00', '2026-11-01T11:30', 1, 0],
])('%s', (_what, from, to, days, whole) => {
  // Strings without an offset are local time: in the last row 24.5 hours pass, but clocks advance
  // 23.5, so `whole` is 0.
  const [start, end] = [new Date(from), new Date(to)];
  expect([dayNumber(end) - dayNumber(start), wholeDays(start, end)]).toEqual([days, whole]);
});
