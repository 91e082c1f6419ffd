/*
 * Checks the lines that a pointer or the arrow keys draw, the picture that signaturePicture makes
 * of them, and what happens to them when the field changes its size. The points in `strokes` are
 * compared directly, while the picture is decoded from its data URL first.
 */
import { expect, test } from 'vitest';
import { SignatureLines } from '../../../widgets/inputs/signature-lines';
import { signaturePicture } from './signature-picture';

test('what was drawn becomes a picture, and a single tap is enough', () => {
  const lines = new SignatureLines();
  lines.size = { width: 300, height: 150 };
  expect(signaturePicture(lines)).toBeUndefined();
  lines.move(5, 5);
  lines.start(10.04, 20);
  lines.end();
  lines.start(1, 2);
  lines.move(3, 4);
  lines.end();
  lines.move(9, 9);
  const [start, text] = signaturePicture(lines)!.split(/,(.*)/s);
  expect(start).toBe('data:image/svg+xml;charset=utf-8');
  const picture = decodeURIComponent(text!);
  expect(picture).toMatch(/^<\?xml version="1.0" standalone="no"\?>\r\n<svg xmlns="http:\/\/www.w3.org\/2000\/svg"/);
  expect(picture).toContain('viewBox="0 0 300 150"');
  expect([...picture.matchAll(/ d="([^"]+)"/g)].map(([, path]) => path)).toEqual(['M10 20h0.1', 'M1 2L3 4']);
  lines.clear();
  expect(signaturePicture(lines)).toBeUndefined();
});

test('with the arrows alone somebody can sign as well, within the field', () => {
  const lines = new SignatureLines();
  lines.size = { width: 20, height: 20 };
  expect(lines.drawWithKey('Tab')).toBe(false);
  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowRight']) lines.drawWithKey(key);
  expect(lines.strokes).toEqual([
    [
      [10, 10],
      [10, 2],
      [10, 0],
      [18, 0],
    ],
  ]);
});

test('on a phone that is turned a signature keeps its form and its size, and goes on beside it', () => {
  const lines = new SignatureLines();
  lines.resize({ width: 300, height: 200 });
  lines.start(0, 0);
  lines.move(300, 200);
  lines.end();
  // Ends at the width it began with, so an error that adds up with each turn would show in the
  // points.
  for (const width of [600, 300, 600, 300]) lines.resize({ width, height: 200 });
  expect(lines.strokes).toEqual([
    [
      [0, 0],
      [300, 200],
    ],
  ]);
  // A size of zero in between must not spoil the strokes. At width 600 they keep their size and
  // stand in the middle, so x moves by (600 - 300) / 2 = 150.
  lines.resize({ width: 0, height: 0 });
  lines.resize({ width: 600, height: 200 });
  lines.start(590, 10);
  expect(lines.strokes).toEqual([
    [
      [150, 0],
      [450, 200],
    ],
    [[590, 10]],
  ]);
  expect(decodeURIComponent(signaturePicture(lines)!)).toContain('viewBox="0 0 600 200"');
});
