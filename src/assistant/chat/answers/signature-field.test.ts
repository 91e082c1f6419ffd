/*
 * Checks how a SignatureField turns strokes, drawn by pointer or by arrow keys, into an SVG data
 * address. Both tests set `size` first, because the picture's viewBox and the arrows' starting
 * point and limits come from it.
 */
import { expect, test } from 'vitest';
import { SignatureField } from './signature-field';

test('what was drawn becomes a picture, and a single tap is enough', () => {
  const field = new SignatureField();
  field.size = { width: 300, height: 150 };
  expect(field.toDataAddress()).toBeUndefined();
  field.move(5, 5);
  // 10.04 is rounded to 10. Without a move, the path runs from the point to itself.
  field.start(10.04, 20);
  field.end();
  field.start(1, 2);
  field.move(3, 4);
  field.end();
  field.move(9, 9);
  const [start, text] = field.toDataAddress()!.split(/,(.*)/s);
  expect(start).toBe('data:image/svg+xml;charset=utf-8');
  const picture = decodeURIComponent(text!);
  expect(picture).toMatch(/^<\?xml version="1.0" standalone="no"\?>\r\n<svg xmlns="http:\/\/www.w3.org\/2000\/svg"/);
  expect(picture).toContain('viewBox="0 0 300 150"');
  expect([...picture.matchAll(/ d="([^"]+)"/g)].map(([, path]) => path)).toEqual(['M10,20 L10,20', 'M1,2 L3,4']);
  field.clear();
  expect(field.toDataAddress()).toBeUndefined();
});

test('with the arrows alone somebody can sign as well, within the box', () => {
  const field = new SignatureField();
  field.size = { width: 20, height: 20 };
  expect(field.drawWithKey('Tab')).toBe(false);
  // From the middle, y goes from 10 to 2, then -6 is limited to 0.
  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowRight']) field.drawWithKey(key);
  expect(field.strokes).toEqual([
    [
      [10, 10],
      [10, 2],
      [10, 0],
      [18, 0],
    ],
  ]);
});
