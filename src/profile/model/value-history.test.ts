/*
 * Checks when a replaced value enters a field's history and how the list stays within its maximum
 * length. Ages count back from one fixed time, so they are exact.
 */
import { expect, test } from 'vitest';
import { historyAfter } from './value-history';

const time = new Date('2026-05-04T10:00:00Z');
const secondsBefore = (seconds: number) => new Date(time.getTime() - seconds * 1000).toISOString();
const since = (seconds: number) => ({ oldWeights: [{ oldValue: 150, dateChanged: secondsBefore(seconds) }] });

test('a correction within five minutes leaves no trace, a later change does', () => {
  // The limit is inclusive: 300 seconds still counts as a correction, while 301 adds a second
  // entry.
  expect(historyAfter(since(300), 'weight', 152, time)).toBeUndefined();
  expect(historyAfter(since(301), 'weight', 152, time)?.entries).toHaveLength(2);
});

test('the first value of a field replaces nothing', () => {
  const dateChanged = time.toISOString();
  expect(historyAfter({}, 'weight', undefined, time)?.entries).toEqual([{ oldValue: null, dateChanged }]);
  // toEqual ignores undefined properties, so the entry's undefined oldSystolic and oldDiastolic
  // needn't be listed.
  expect(historyAfter({}, 'bloodPressure', undefined, time)?.entries).toEqual([{ dateChanged }]);
});

test('a full history loses its oldest entry', () => {
  // The entries are far older than five minutes, so the new value is added as number 1001 and the
  // slice drops oldValue 0.
  const oldWeights = Array.from({ length: 1000 }, (_, index) => ({ oldValue: index, dateChanged: secondsBefore(9e6) }));
  const { entries } = historyAfter({ oldWeights }, 'weight', 1000, time)!;
  expect(entries).toHaveLength(1000);
  expect(entries[0]).toMatchObject({ oldValue: 1 });
});

test('a name has no history', () => {
  expect(historyAfter({}, 'firstName', 'Ana', time)).toBeUndefined();
});
