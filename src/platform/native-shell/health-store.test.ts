/*
 * Checks how `watch` turns a plugin's sample into a number and a time.
 */
import { expect, test, vi } from 'vitest';
import { healthStore } from './health-store';

/**
 * Months count from 0, so 5 is June.
 */
const NOON = Date.UTC(2026, 5, 15, 12);

// In seconds the time is about 1.78e9, below the limit of 1e11, so it is multiplied by 1000; in
// milliseconds it is about 1.78e12 and stays.
test.each([
  ['a date', new Date(NOON), NOON],
  ['milliseconds', NOON, NOON],
  ['seconds', NOON / 1000, NOON],
  ['a text', '2026-06-15T12:00:00.000Z', NOON],
  ['a text with a zone', '2026-06-15T14:00:00.000+0200', NOON],
  ['the phone’s own text', '2026-06-15 12:00:00 +0000', NOON],
  ['nothing', undefined, undefined],
  ['something else', 'soon', undefined],
])('a value of the health store knows its time, told as %s', (_what, endDate, time) => {
  const monitorSampleType = vi.fn((_options, changed) => changed({ quantity: '64', endDate }));
  vi.stubGlobal('plugins', { healthkit: { monitorSampleType } });
  const onValue = vi.fn();
  healthStore.watch('HKQuantityTypeIdentifierHeartRate', 'count/min', onValue);
  // An unreadable time must not cost the value: 64 still arrives, without a date.
  expect(onValue).toHaveBeenCalledExactlyOnceWith(64, time === undefined ? undefined : new Date(time));
});
