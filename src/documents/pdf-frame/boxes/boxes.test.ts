/*
 * Checks how the boxes of a PDF are read from a record, fitted to their page and written back, and
 * how their text is broken into lines. Several cases feed in data that the types rule out, because
 * a stored record may contain anything. Text is measured by simple functions that the tests pass
 * to `linesOf`, so the results don't depend on fonts.
 */
import { expect, test, vi } from 'vitest';
import type { PdfElement } from '../../model/pdf-boxes';
import { boxOf, cutToPage, elementOf, SMALLEST_SIZE } from './placed-box';
import { linesOf } from './text-lines';

// Replaces the module with an empty one, so nothing in it can run or be needed here.
vi.mock('./measure-text', () => ({}));

const place = { width: 200, height: 100, left: 10, top: 20 };

test.each<[string, PdfElement]>([
  ['a text', { type: 'text', ...place, height: 20, fontSize: 18, text: 'Пеницилин' }],
  [
    'a signature',
    {
      type: 'signature',
      ...place,
      viewBox: '0 0 400 200',
      signature: [
        [
          [1.5, 2],
          [30, 40.1],
        ],
        [[5, 5]],
      ],
    },
  ],
  ['an empty signature', { type: 'signature', ...place, viewBox: '', signature: [] }],
])('%s comes back from the record as it went in', (_name, element) => {
  // The trip through JSON leaves plain data, as in a stored record, and shares no objects with the
  // expected element.
  expect(elementOf(boxOf(JSON.parse(JSON.stringify(element)), 0, 1)!)).toEqual(element);
});

// Strokes are judged one by one, so a bad one is dropped and `[[1, 2]]` beside it stays. A
// `viewBox` that is empty or holds more than numbers costs the drawing all its strokes.
test.each<[string, object, unknown]>([
  ['an unknown kind', { type: 'script' }, undefined],
  ['lines that are none', { type: 'signature', viewBox: '0 0 9 9', signature: [['M0 0'], [[1, 2]]] }, [[[1, 2]]]],
  ['a drawing without its size', { type: 'signature', viewBox: '', signature: [[[1, 2]]] }, []],
  ['markup for a size', { type: 'signature', viewBox: '0 0 1 1"><script>', signature: [[[1, 2]]] }, []],
])('%s is not drawn', (_name, element, signature) => {
  expect(boxOf({ ...place, ...element } as unknown as PdfElement, 0, 1)?.signature).toEqual(signature);
});

test.each<[string, object]>([
  ['right of its page', { left: 5000 }],
  ['above it', { top: -300 }],
  ['larger than it', { left: -9, top: -9, width: 9999, height: 9999 }],
  ['of a size below zero', { width: -50, height: -5 }],
])('a box that is %s can be filled in', (_name, element) => {
  const page = { width: 595, height: 842 };
  const box = cutToPage(boxOf({ type: 'text', ...place, ...element } as PdfElement, 0, 1)!, page);
  // The smallest distance to the four edges is below zero if the box sticks out anywhere. Left at
  // 5000 with a width of 200, it would be 595 - 5000 - 200 = -4605.
  expect(
    Math.min(box.left, box.top, page.width - box.left - box.width, page.height - box.top - box.height),
  ).toBeGreaterThanOrEqual(0);
  expect(box.width).toBeGreaterThanOrEqual(SMALLEST_SIZE.text.width);
  expect(box.height).toBeGreaterThanOrEqual(SMALLEST_SIZE.text.height);
});

test('a long answer gets smaller letters and loses none', () => {
  // Counts half a unit for each character: 1.5 for "Ann" and 19 for the 38 characters of the long
  // text.
  const widthOf = (text: string) => text.length / 2;
  expect(linesOf({ text: 'Ann', width: 200, height: 20 }, widthOf)).toMatchObject([{ text: 'Ann', size: 18 }]);
  const long = 'Penicillin, nuts, pollen and some more';
  const lines = linesOf({ text: long, width: 200, height: 40 }, widthOf);
  // Joining with blanks restores the text only if each break has swallowed one blank and no word
  // is lost.
  expect(lines.map(({ text }) => text).join(' ')).toBe(long);
  expect(lines.length).toBe(2);
  expect(Math.max(...lines.map(({ width }) => width))).toBeLessThan(200);
});

test('lines end where a browser ends them: the caret stands in a field of its own', () => {
  const text = '  Co-trimoxazole\tat -5 °C and well-known  ';
  const lines = linesOf({ text, width: 44, height: 100 }, (line) => line.length / 2);
  // Blanks at the start stay, while those at a break or at the end go, as does the tab. A hyphen
  // inside a word allows a break and remains on the upper line.
  expect(lines.map((line) => line.text)).toEqual(['  Co-', 'trimoxazole', 'at -5 °C', 'and well-', 'known']);
});
