/*
 * Checks which slide is shown after a list is replaced or a swipe ends, with the limits on both
 * sides.
 */
import { expect, test } from 'vitest';
import { slideAfterBinding, slideAfterSwipe } from './slides';

test.each([
  ['stays on its slide', 2, 3, true, 2],
  ['opens on the first one when its slide is gone', 2, 2, true, 0],
  ['opens on the first one unless told to stay', 2, 3, false, 0],
])('a new list %s', (_, current, count, keepCurrent, expected) => {
  expect(slideAfterBinding(current, count, keepCurrent)).toBe(expected);
});

// With a width of 300, the threshold is 30: 29 stays, 30 moves on. Even 290 moves by one slide
// only.
test.each([
  ['too short', 29, 1],
  ['a tenth forward', 30, 2],
  ['a tenth back', -30, 0],
  ['far', 290, 2],
])('a swipe: %s', (_, moved, expected) => expect(slideAfterSwipe(1, moved, 300, 3)).toBe(expected));

test('a swipe ends at the ends', () => {
  expect([slideAfterSwipe(2, 60, 300, 3), slideAfterSwipe(0, -60, 300, 3)]).toEqual([2, 0]);
});
