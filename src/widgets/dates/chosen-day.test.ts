import { expect, test } from 'vitest';
import { readChosenDay, yearsToChoose } from './chosen-day';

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
  const dateObj = validationError === false ? { day, month, year } : null;
  expect(readChosenDay({ day, month, year })).toEqual({ dateObj, validationError });
});

test('years go 120 back or 50 ahead', () => {
  const ends = (years: number[]) => [years[0], years.at(-1)];
  expect(ends(yearsToChoose(false, 2024))).toEqual([2024, 1904]);
  expect(ends(yearsToChoose(true, 2024))).toEqual([2024, 2074]);
});
