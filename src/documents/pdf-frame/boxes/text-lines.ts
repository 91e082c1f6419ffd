import type { PageSize } from '../file/pdf-file';
import { measureText } from './measure-text';
import { fontSizeOf } from './placed-box';

export const LINE_HEIGHT = 1.1;
/** free space beside the text */
export const PADDING = 2;
const SMALLEST = 4;

/** All that ends a line somewhere. */
const LINE_END = /\r\n|[\n\v\f\r\x85\u2028\u2029]/;

/** A word with the blanks before it, or its part up to a hyphen. */
const PIECES = / *[^ ]+?(?:[-–?](?=[\p{L}\p{N}])|(?= |$))/gu;

/** Breaks a text where browsers do: the caret stands in a field of theirs. A tab is a blank. */
function wrap(text: string, room: number, widthOf: typeof measureText): string[] {
  return text.split(LINE_END).flatMap((paragraph) => {
    const lines = [''];
    for (const piece of paragraph.replace(/\t/g, ' ').trimEnd().match(PIECES) ?? []) {
      const line = lines.at(-1)!;
      if (line && widthOf(line + piece) > room) lines.push(piece.trimStart());
      else lines[lines.length - 1] = line + piece;
    }
    return lines;
  });
}

/** What stands in a text box, on the screen as in a copy: all of it. Letters fill the height of their box, and get smaller
 *  before anything of a long answer runs over. `middle` is that of a line, from the top of the box. */
export function linesOf({ text, width, height }: PageSize & { text: string }, widthOf = measureText) {
  const room = width - 2 * PADDING;
  const linesIn = (size: number) =>
    wrap(text, room / size, widthOf).map((line) => ({ text: line, size, width: widthOf(line) * size }));
  const fits = (size: number) => {
    const lines = linesIn(size);
    const isHighEnough = lines.length === 1 || lines.length * size * LINE_HEIGHT <= height;
    return isHighEnough && lines.every((line) => line.width <= room);
  };
  // What fits also fits in smaller letters.
  let [size, tooLarge] = [SMALLEST, fontSizeOf(height) + 1];
  while (tooLarge - size > 1) {
    const middle = (size + tooLarge) >> 1;
    if (fits(middle)) size = middle;
    else tooLarge = middle;
  }
  const lines = linesIn(size);
  const lineHeight = size * LINE_HEIGHT;
  const top = Math.max(0, (height - lines.length * lineHeight) / 2);
  return lines.map((line, index) => ({ ...line, left: PADDING, middle: top + (index + 0.5) * lineHeight }));
}

/** Whether letters stand outside of a box of this size. */
export const runsOver = (lines: ReturnType<typeof linesOf>, { width, height }: PageSize): boolean =>
  lines.some((line) => line.left + line.width > width || line.middle + line.size / 2 > height);
