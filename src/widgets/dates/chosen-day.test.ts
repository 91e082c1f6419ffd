/*
 * Checks how a chosen day, month and year become a date or an error, which years can be chosen,
 * and which message a date of birth gets.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { english } from '../../localization/texts/english';
import { birthDateProblem, readChosenDay, yearsToChoose } from './chosen-day';

test.each([
  ['nothing', 0, 0, 0, null],
  ['only a year', 0, 0, 1980, true],
  ['no year', 5, 3, 0, true],
  ['an ordinary day', 5, 3, 1980, false],
  ['31 April', 31, 4, 1980, true],
  ['31 June', 31, 6, 1980, true],
  ['29 February of a leap year', 29, 2, 2000, false],
  ['29 February of a common year', 29, 2, 1900, true],
])('%s', (_, day, month, year, validationError) => {
  // Only an error of exactly false comes with a date; null means that nothing is chosen.
  const dateObj = validationError === false ? { day, month, year } : null;
  expect(readChosenDay({ day, month, year })).toEqual({ dateObj, validationError });
});

test('years go 120 back or 50 ahead', () => {
  const ends = (years: number[]) => [years[0], years.at(-1)];
  expect(ends(yearsToChoose(false, 2024))).toEqual([2024, 1904]);
  expect(ends(yearsToChoose(true, 2024))).toEqual([2024, 2074]);
});

afterEach(() => vi.useRealTimers());

test.each([
  ['nobody has said', 0, 0, 0, ''],
  ['only the year is known', 0, 0, 1980, english.clientFillValidBirthday],
  ['today', 28, 12, 2026, ''],
  ['in three days', 31, 12, 2026, english.clientFillPastBirthday],
])('born %s', (_, day, month, year, problem) => {
  // It is 09:00, while a date of birth counts from midnight, so a child born today isn't born in
  // the future. The 31st is.
  vi.useFakeTimers({ now: new Date(2026, 11, 28, 9) });
  expect(birthDateProblem(readChosenDay({ day, month, year }))).toBe(problem);
});
