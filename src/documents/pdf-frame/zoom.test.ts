/*
 * Checks that `Zoom` fits a page to the room, then steps on from there and keeps the user's
 * choice.
 */
import { expect, test } from 'vitest';
import { Zoom } from './zoom';

const page = { width: 600, height: 800 };

// In the third case, 760 / 800 gives 95 %; 100 lies within the tolerance of 6, so the next step is
// 125.
test.each([
  ['a phone shows the width', { width: 390, height: 700 }, '65%', '75%'],
  ['a window shows the height', { width: 1000, height: 720 }, '90%', '100%'],
  ['almost a step counts as one', { width: 1000, height: 760 }, '95%', '125%'],
  ['a small page in a large window', { width: 2000, height: 2000 }, '250%', '125%'],
])('%s, and the next step follows', (_name, room, fitted, larger) => {
  const zoom = new Zoom();
  zoom.fit(room, page);
  expect(zoom.percent).toBe(fitted);
  zoom.zoomIn();
  expect(zoom.percent).toBe(larger);
  // Turning the phone doesn't change a size that the user has chosen.
  zoom.fit({ width: 300, height: 300 }, page);
  expect(zoom.percent).toBe(larger);
});
