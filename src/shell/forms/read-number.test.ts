/*
 * Checks reading of typed numbers, where the thousands separator decides what a lone mark means:
 * "1.500" with "." is 1500, but "37.5" stays 37.5 because a group needs three digits.
 */
import { expect, test } from 'vitest';
import { readNumber } from './read-number';

// "0,125" stays a fraction even with "," between thousands, because a grouped number can't begin
// with 0.
test.each<[string, string, number | undefined]>([
  [' 007 ', '', 7],
  ['37,5', '.', 37.5],
  ['37.5', '.', 37.5],
  ['1.500', '.', 1500],
  ['1,500', ',', 1500],
  ['0,125', ',', 0.125],
  ['1.234.567,8', '.', 1234567.8],
  ['1\u00a0500', '\u00a0', 1500],
  ['−3', '', -3],
  [',5', '', 0.5],
  ['37,', '', 37],
  ['٣٧٫٥', '', 37.5],
  ['۱٬۵۰۰', '', 1500],
  ['７２．５', '', 72.5],
  ['७२', '', 72],
  ['1e5', '', undefined],
  ['0x10', '', undefined],
  ['12 5', '', undefined],
  ['1,2,3', '', undefined],
  [',', '', undefined],
  ['Infinity', '', undefined],
  ['72 kg', '', undefined],
  ['', '', undefined],
])('"%s" with "%s" between thousands', (text, thousands, expected) => {
  expect(readNumber(text, thousands)).toBe(expected);
});
