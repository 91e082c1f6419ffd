/*
 * Checks that previews of photographs and medical files have the right size, position and colours,
 * and that `smallSize` predicts the size that `smallPicture` then draws. Where the position
 * matters, the two halves of a picture differ in colour, so two sampled points are enough to show
 * whether it was turned or its colours were misread.
 */
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { deepColours, medicalPictures, photographInPieces } from '../../tests/support/medical-pictures';
import { shownPicture, smallPicture, smallSize } from './pictures';

const [RED, BLUE] = ['#ff0000', '#0000ff'];

/** Returns a picture whose left half is red and whose right half is blue. */
const halves = (width: number, height: number) =>
  sharp({ create: { width: width / 2, height, channels: 3, background: RED } }).extend({
    right: width / 2,
    background: BLUE,
  });

/**
 * Values come in steps of 64, so full brightness reads as 256: 255 / 64 is nearly 4, and 4 * 64 =
 * 256. Anything up to 31 becomes 0.
 */
async function colourAt(picture: Buffer | undefined, x: number, y: number): Promise<number[]> {
  const point = sharp(picture!).extract({ left: x, top: y, width: 1, height: 1 });
  // Rounded, because compression changes the colours slightly.
  return [...(await point.raw().toBuffer())].map((value) => Math.round(value / 64) * 64);
}

test.each([
  [1, 80, 40],
  [6, 40, 80],
  [8, 40, 80],
])('a photograph taken in way %i stands upright, %i by %i', async (orientation, width, height) => {
  const bytes = await halves(80, 40).jpeg().withMetadata({ orientation }).toBuffer();
  expect(await smallSize(bytes)).toEqual({ width, height });
  const small = await smallPicture(bytes);
  expect(await sharp(small!).metadata()).toMatchObject({ width, height });
  const [start, end] = [await colourAt(small, 3, 3), await colourAt(small, width - 4, height - 4)];
  // Ways 6 and 8 are quarter turns in opposite directions. Red ends up at the top for 6 but at the
  // bottom for 8, so the two points are swapped.
  expect(orientation === 8 ? [end, start] : [start, end]).toEqual([
    [256, 0, 0],
    [0, 0, 256],
  ]);
});

// For 3000 by 2 the scale is 0.1, which would round the height of 0.2 to 0, so `fitSmall` raises
// it to 1. Smaller pictures aren't enlarged.
test.each([
  [2400, 1200, 300, 150],
  [1000, 3000, 100, 300],
  [200, 100, 200, 100],
  [3000, 2, 300, 1],
  [1, 1, 1, 1],
  [40, 3, 40, 3],
])('a picture of %i by %i becomes one of %i by %i', async (width, height, smallWidth, smallHeight) => {
  const picture = sharp({ create: { width, height, channels: 3, background: '#5a5a5a' } });
  for (const bytes of [await picture.jpeg().toBuffer(), await picture.png().toBuffer()]) {
    expect(await smallSize(bytes)).toEqual({ width: smallWidth, height: smallHeight });
    const small = await smallPicture(bytes);
    expect(await sharp(small!).metadata()).toMatchObject({ width: smallWidth, height: smallHeight });
  }
});

const medical: [name: string, file: () => Buffer | Promise<Buffer>][] = [
  ...Object.entries(medicalPictures),
  ['a photograph in pieces', async () => photographInPieces(32, 16, await halves(32, 16).jpeg().toBuffer())],
];

test.each(medical)('a medical picture with %s is drawn', async (name, file) => {
  const bytes = await file();
  for (const picture of [await smallPicture(bytes), await shownPicture(bytes)])
    expect([await colourAt(picture, 3, 3), await colourAt(picture, 28, 12)]).toEqual(
      name === 'one bit a point'
        ? [
            [256, 256, 256],
            [0, 0, 0],
          ]
        : [
            [256, 0, 0],
            [0, 0, 256],
          ],
    );
});

test.each<[string, Buffer]>([
  [
    'a drawing with a script',
    Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9" onload="alert(1)"/>'),
  ],
  ['nothing', Buffer.alloc(0)],
  ['the start of a JPEG', Buffer.from([0xff, 0xd8, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10])],
  ['colours of 16 bits', deepColours()],
  ['a medical file without its points', medicalPictures['a palette']().subarray(0, 400)],
])('there is no picture of %s', async (_name, bytes) => {
  // The files fail for different reasons, but `draw` turns the errors into `undefined`, so neither
  // function may reject.
  expect([await smallPicture(bytes), await shownPicture(bytes)]).toEqual([undefined, undefined]);
});
