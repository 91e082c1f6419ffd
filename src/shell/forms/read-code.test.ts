/*
 * Checks that separators, surrounding words and other scripts' digits don't matter; seven digits
 * in a row are simply cut to six.
 */
import { expect, test } from 'vitest';
import { readCode } from './read-code';

test.each([
  ['137832', '137832'],
  ['137 832', '137832'],
  ['137-832', '137832'],
  ['Code: 137832', '137832'],
  ['Your code is 137832. It is valid for 10 minutes.', '137832'],
  ['١٣٧٨٣٢', '137832'],
  ['１３７８３２', '137832'],
  ['13 7', '137'],
  ['1378321', '137832'],
])('"%s" is the code "%s"', (text, code) => {
  expect(readCode(text)).toBe(code);
});
