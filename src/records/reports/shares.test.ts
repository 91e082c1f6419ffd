/*
 * Checks the calculations behind two reports without any services. `conditionShares` gives each
 * year twelve percentages, one for each month, of the days on which there was a condition.
 * `symptomShares` divides the days of illness among the symptoms, and `barsOf` shortens that list
 * for the chart.
 */
import { expect, test } from 'vitest';
import type { Condition, Symptom } from '../model/condition';
import { conditionShares } from './density/condition-days';
import { barsOf, symptomShares } from './frequency/symptom-shares';

const lasted = (dateCreated: Date, dateUpdated: Date) => ({
  dateCreated: dateCreated.toISOString(),
  dateUpdated: dateUpdated.toISOString(),
});

// Days are counted in steps of one day from the hour of the start. From 30 January, 15:00, the
// steps fall on 30 and 31 January and 1 February. The next would be 2 February, 15:00, which is
// after the end at 10:00.
test('each begun day of a condition counts for its month', () => {
  const shares = conditionShares([lasted(new Date(2026, 0, 30, 15), new Date(2026, 1, 2, 10))]);
  expect([...shares]).toEqual([[2026, [(2 / 31) * 100, (1 / 28) * 100, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0]]]);
});

// The same March counted twice gives 200, so a share isn't limited to 100. An end before the start
// adds no day, and not even an entry for 2025.
test('conditions at the same time add up, and one that was never there counts nothing', () => {
  const march = lasted(new Date(2026, 2, 1), new Date(2026, 2, 31));
  const shares = conditionShares([march, march, lasted(new Date(2025, 5, 2), new Date(2025, 5, 1))]);
  expect([[...shares.keys()], shares.get(2026)![2]]).toEqual([[2026], 200]);
});

// 2016, 2020 and 2024 are leap years, so February reaches exactly 100 only if it is divided by its
// own 29 days.
test('ten years of one condition have ten full years', () => {
  const shares = conditionShares([lasted(new Date(2016, 0, 1, 8), new Date(2025, 11, 31, 9))]);
  expect([...shares.values()]).toEqual(Array(10).fill(Array(12).fill(100)));
});

const NOW = new Date(2026, 2, 20, 12);
/**
 * `Date` carries a day below 1 over into earlier months: 305 days ago is 19 May 2025.
 */
const ago = (days: number) => new Date(2026, 2, 20 - days, 12).toISOString();
/**
 * Compares with undefined, because an `ended` of 0 is a real end, namely now.
 */
const ill = (...symptoms: [name: string, began: number, ended?: number][]) =>
  ({
    symptoms: symptoms.map(([name, began, ended]) => ({
      name,
      dateCreated: ago(began),
      ...(ended !== undefined && { dateCompleted: ago(ended) }),
    })) as Symptom[],
  }) as Condition;
/**
 * The two names made from this differ only in their 56th character, which is cut off.
 */
const long = 'x'.repeat(55);
const over = (ended: number, condition: Condition) => ({ ...condition, isActive: false, dateCompleted: ago(ended) });

// Shares are parts of all days together, rounded to two decimals. Cough has lasted 3 days and
// Fever lasted 1, which gives 75 and 25. Fever without an end of its own stops with its condition:
// 305 - 300 = 5 days beside 20 of Nausea, so 20 and 80. Among equals, the one further down in the
// input comes first.
test.each<[string, Condition[], [string, number][]]>([
  ['no symptom', [ill()], []],
  [
    'the one that lasts counts until now',
    [ill(['Cough', 3], ['Fever', 20, 19])],
    [
      ['Cough', 75],
      ['Fever', 25],
    ],
  ],
  [
    'half a day is one; of equal ones the later comes first',
    [ill(['A', 0.5, 0], ['B', 9, 8]), ill(['C', 1])],
    [
      ['C', 33.33],
      ['B', 33.33],
      ['A', 33.33],
    ],
  ],
  [
    'what had no end of its own ended with its condition',
    [over(300, ill(['Fever', 305])), ill(['Nausea', 40, 20])],
    [
      ['Nausea', 80],
      ['Fever', 20],
    ],
  ],
  ['names that begin alike are one', [ill([`${long}a`, 2]), ill([`${long}b`, 3])], [[`${long}...`, 100]]],
])('%s', (_what, conditions, shares) => {
  expect(symptomShares(conditions, NOW).map(({ name, share }) => [name, share])).toEqual(shares);
});

test('of twelve symptoms nine are named, and the others stand together', () => {
  const names = 'ABCDEFGHIJKL'.split('');
  // A lasts 20 days, and each following symptom one day less, down to 9 for L. J, K and L go into
  // "Other" with 30 of 174 days.
  const bars = barsOf(symptomShares([ill(...names.map((name, place) => [name, 20 - place] as [string, number]))], NOW));
  expect(bars.map(({ name }) => name)).toEqual([...names.slice(0, 9), 'Other']);
  // Rounded shares may not add up to exactly 100, so a difference below 0.05 is accepted.
  expect(bars.reduce((sum, { share }) => sum + share, 0)).toBeCloseTo(100, 1);
});
