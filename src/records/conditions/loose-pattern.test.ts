/*
 * Checks that a pattern built from typed text finds names despite differences in accents,
 * apostrophes or case, while regex characters in the text match only themselves.
 */
import { expect, test } from 'vitest';
import { loosePattern } from './loose-pattern';

test.each([
  ["O'Brien", 'O’Brien-Syndrom', true],
  ['Sjögren’s', "Sjögren's syndrome", true],
  ['ubel', 'Übelkeit', true],
  ['Hội', 'Hội'.normalize('NFD'), true],
  ['йод', 'Йодна алергия', true],
  ['type 2 (b)', 'Diabetes Type 2 (B)', true],
  ['a.c', 'abc', false],
  ['ubel', 'Kabel', false],
])('"%s" in "%s": %s', (typed, name, isFound) => {
  expect(new RegExp(loosePattern(typed), 'i').test(name)).toBe(isFound);
});
