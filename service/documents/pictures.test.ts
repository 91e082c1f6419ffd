import { expect, test } from 'vitest';
import { withOrientation } from '../../tests/support/with-orientation';
import { readJpeg, smallPicture, writeJpeg } from './pictures';

/** A picture with a red top left corner, as a camera held in one of eight ways stores it. */
async function photograph(orientation: number): Promise<Buffer> {
  const [width, height] = [80, 40];
  const data = new Uint8Array(width * height * 3).fill(255);
  // Where the upright picture's top left corner lies in the stored one.
  const isRight = [2, 3, 7, 8].includes(orientation);
  const isBottom = [3, 4, 6, 7].includes(orientation);
  for (let y = 0; y < 16; y++)
    for (let x = 0; x < 16; x++) {
      const place = ((isBottom ? height - 1 - y : y) * width + (isRight ? width - 1 - x : x)) * 3;
      data.set([255, 0, 0], place);
    }
  return withOrientation(await writeJpeg({ width, height, data }), orientation);
}

test.each([
  [1, 80, 40],
  [2, 80, 40],
  [3, 80, 40],
  [4, 80, 40],
  [5, 40, 80],
  [6, 40, 80],
  [7, 40, 80],
  [8, 40, 80],
])('a photograph taken in way %i stands upright, %i by %i', async (orientation, width, height) => {
  const { small, size } = await smallPicture(await photograph(orientation));
  expect(size).toEqual({ width, height });
  const { data } = await readJpeg(small!);
  const redness = (x: number, y: number) => data[(y * width + x) * 3]! - data[(y * width + x) * 3 + 1]!;
  expect(redness(5, 5)).toBeGreaterThan(150);
  for (const [x, y] of [
    [width - 6, 5],
    [5, height - 6],
    [width - 6, height - 6],
  ] as const)
    expect(redness(x, y)).toBeLessThan(60);
});

test.each([
  [2400, 1200, 300, 150],
  [1000, 3000, 100, 300],
  [200, 100, 200, 100],
  [3000, 2, 300, 1],
])('a picture of %i by %i becomes one of %i by %i', async (width, height, smallWidth, smallHeight) => {
  const data = new Uint8Array(width * height * 3).fill(90);
  const { small, size } = await smallPicture(await writeJpeg({ width, height, data }));
  expect(size).toEqual({ width: smallWidth, height: smallHeight });
  expect((await readJpeg(small!)).data[0]).toBeCloseTo(90, -1);
});

test('what only calls itself a picture has none', async () => {
  expect(await smallPicture(Buffer.from('<svg onload="alert(1)"></svg>'))).toEqual({});
  expect(await smallPicture(Buffer.from([0xff, 0xd8, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10]))).toEqual({});
});
