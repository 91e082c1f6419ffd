/*
 * Checks that a started star is half filled below 0.5 and full from 0.5 on.
 */
import { expect, test } from 'vitest';
import { starWidths } from './rating';

test.each([
  [0, [0, 0, 0, 0, 0]],
  [3, [100, 100, 100, 0, 0]],
  [3.2, [100, 100, 100, 50, 0]],
  [3.6, [100, 100, 100, 100, 0]],
  [4.4, [100, 100, 100, 100, 50]],
  [4.5, [100, 100, 100, 100, 100]],
])('an average of %d', (average, widths) => expect(starWidths(average)).toEqual(widths));
