/*
 * Checks scaling and clipping: 0.5 gives 16383.5, which `Int16Array` truncates to 16383.
 */
import { expect, test } from 'vitest';
import { toIntegers } from './samples';

test('samples become whole numbers, and too loud ones the loudest', () => {
  expect([...toIntegers([1.5, 0.5, -0.5, -1.5])]).toEqual([32767, 16383, -16383, -32767]);
});
