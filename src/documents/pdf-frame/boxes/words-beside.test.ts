/*
 * Checks which text on a page `wordsBeside` picks as the label of a box. Each case places one
 * empty text box among some texts and compares the phrase that is found, down to an empty string
 * where no text qualifies.
 */
import { expect, test } from 'vitest';
import type { PlacedText } from '../file/pdf-file';
import { boxOf } from './placed-box';
import { wordsBeside } from './words-beside';

/**
 * The value doesn't affect the results, because `written` and `wordsBeside` both subtract from it,
 * which cancels out.
 */
const PAGE_HEIGHT = 842;
/** Text on a page, 10 pixels high, with letters 5 pixels wide. `base` is the distance of its baseline from the page's
 *  top. */
const written = (text: string, left: number, base: number): PlacedText => ({
  text,
  width: text.length * 5,
  matrix: [10, 0, 0, 10, left, PAGE_HEIGHT - base],
});
const field = (left: number, top: number, width = 100) =>
  boxOf({ type: 'text', left, top, width, height: 18, fontSize: 16, text: '' }, 0, 0)!;

// In the case "in pieces", "te" starts at 60, where "Da" ends, so they are joined. "of" starts 3
// pixels after "te", more than an eighth of the size 10, so a blank goes between.
test.each<[string, ReturnType<typeof field>, PlacedText[], string]>([
  ['before it, far away', field(200, 100), [written('Full name:', 50, 114), written('Date', 50, 134)], 'Full name'],
  [
    'before it, after another field',
    field(300, 100),
    [written('Name', 50, 114), written('.....', 80, 114), written('Born', 250, 114)],
    'Born',
  ],
  ['in pieces', field(200, 100), [written('Da', 50, 114), written('te', 60, 114), written('of', 73, 114)], 'Date of'],
  [
    'behind a small one, and not in the line above',
    field(50, 100, 30),
    [written('I agree to the first', 85, 92), written('I agree to the second', 85, 114)],
    'I agree to the second',
  ],
  ['above it', field(50, 100), [written('Allergies', 50, 96), written('Far above', 50, 60)], 'Allergies'],
  [
    'below it, under a line',
    field(50, 100),
    [written('the end.', 50, 85), written('Place, date', 50, 130)],
    'Place, date',
  ],
  ['nowhere', field(50, 100), [written('_____', 50, 114), written('Elsewhere', 300, 400)], ''],
])('the words of a field stand %s', (_, box, texts, name) => {
  expect(wordsBeside(box, texts, PAGE_HEIGHT)).toBe(name);
});
