/*
 * Checks how a padding text becomes four sides, and how pictures are laid out in rows within a
 * given width.
 */
import { expect, test } from 'vitest';
import { layoutPictures, readPadding } from './picture-grid';

test.each([
  ['1', [1, 1, 1, 1]],
  ['5', [5, 5, 5, 5]],
  ['8 4', [8, 4, 8, 4]],
  ['8 4 2', [8, 4, 8, 4]],
  ['0 16 16 16', [0, 16, 16, 16]],
])('padding "%s"', (padding, [top, right, bottom, left]) => {
  expect(readPadding(padding)).toEqual({ top, right, bottom, left });
});

const landscape = { width: 160, height: 120 };

// A lone square is 100 high and wide, plus 1 of padding on both sides: 102. Three landscape
// pictures share 345 - 2 for padding - 2 for gaps = 341; `width` adds only the padding again,
// hence 343.
test.each([
  { name: 'nothing', sizes: [], width: undefined, rows: 0 },
  { name: 'one without a size is a square', sizes: [undefined], width: 102, rows: 1 },
  { name: 'so is one with an impossible size', sizes: [{ width: 0, height: 0 }], width: 102, rows: 1 },
  { name: 'a full row fills the width', sizes: [landscape, landscape, landscape], width: 343, rows: 1 },
  { name: 'the next row starts below', sizes: Array(5).fill(landscape), width: 343, rows: 2 },
])('grid of 345 pixels: $name', ({ sizes, width, rows }) => {
  const grid = layoutPictures(sizes, 345, '1');
  expect(grid.width).toEqual(width && expect.closeTo(width));
  expect(new Set(grid.boxes.map(({ top }) => top)).size).toBe(rows);
  // The right padding of 1 ends the boxes at 344; the rest allows for rounding.
  for (const { left, width } of grid.boxes) expect(left + width).toBeLessThanOrEqual(344.001);
});
