/*
 * Checks the texts that a chart shows, namely the labels at the two ends of its period and the
 * text of each point.
 */
import { beforeAll, expect, test } from 'vitest';
import { scheduledDatesHelper } from '../../localization';
import { periodEnds } from './period-ends';
import { noteOf } from './value-text';

beforeAll(() => scheduledDatesHelper.initializeDateFormats());

test.each([
  [new Date(2026, 4, 1), new Date(2026, 4, 1, 23, 59), ['00:00'], ['23:59']],
  [new Date(2026, 4, 1), new Date(2026, 4, 8), ['1 May'], ['8 May']],
  [new Date(2025, 4, 8), new Date(2026, 4, 8), ['8 May', '2025'], ['8 May', '2026']],
])('a chart from %s to %s', (start, end, first, last) => {
  expect(periodEnds({ start, end })).toEqual([first, last]);
});

test('a value is said with its unit, or as its series says it; a gap says nothing', () => {
  // The gap is null and must give an empty text, whereas 0 is a value and keeps its note "None". A
  // check for falsy values in `noteOf` would mix them up.
  const chart = {
    name: 'Weight',
    labels: ['Monday', 'Tuesday'],
    series: [
      { name: 'Morning', values: [70.125, null] },
      { name: 'Evening', values: [2, 0], notes: ['Low', 'None'] },
    ],
    scale: { min: 0, max: 100, step: 50, unit: 'kg' },
  };
  const notes = [0, 1].map((place) => [0, 1].map((point) => noteOf(chart, place, point)));
  expect(notes).toEqual([
    ['70.13 kg', ''],
    ['Low', 'None'],
  ]);
});
