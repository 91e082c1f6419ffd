/*
 * Checks the arithmetic of zooming and moving, including its limits.
 */
import { expect, test } from 'vitest';
import { moveBy, WHOLE, zoomAt } from './place';

// The offset (30, 10) becomes (-110, 110) at zoom 3, so the picture's point (70, -50) stays under
// the fingers.
test('what lies under the fingers stays there', () => {
  const point = { x: 100, y: -40 };
  const before = moveBy(WHOLE, { x: 30, y: 10 }, { width: 400, height: 400 });
  const after = zoomAt(before, 3, point);
  // the point of the picture under the fingers, in the picture's own pixels
  const under = ({ x, y, zoom }: typeof after) => [(point.x - x) / zoom, (point.y - y) / zoom];
  expect(after.zoom).toBe(3);
  expect(under(after)).toEqual(under(before).map((value) => expect.closeTo(value)));
});

// At zoom 1 the offset stops at half the viewport's size, here 200 and 100.
test('the picture can not get lost', () => {
  expect(moveBy(WHOLE, { x: 5000, y: -5000 }, { width: 400, height: 200 })).toEqual({ zoom: 1, x: 200, y: -100 });
  expect(zoomAt(WHOLE, 1000).zoom).toBe(20);
});
