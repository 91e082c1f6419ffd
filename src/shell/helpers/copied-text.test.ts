/*
 * Checks that copied codes lose invisible characters and get a plain hyphen, and that names match
 * despite differing case, apostrophes, hyphens, spaces or accent composition.
 */
import { expect, test } from 'vitest';
import { comparableName, plainCode } from './copied-text';

test('a copied code is what was meant', () => {
  expect(plainCode(' \u200bMARTHA–5\u202c')).toBe('MARTHA-5');
});

test.each([
  ['Sean O’Neil', "sean o'neil"],
  ['Anne‑Marie', 'Anne-Marie'],
  ['Hội  An', 'Hô\u0323i An'.normalize('NFD')],
])('%s and %s are one name', (one, other) => {
  expect(comparableName(one)).toBe(comparableName(other));
});
