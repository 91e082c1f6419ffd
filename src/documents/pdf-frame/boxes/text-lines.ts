import type { PageSize } from '../file/pdf-file';
import { measureText } from './measure-text';
import { fontSizeOf } from './placed-box';

export const LINE_HEIGHT = 1.1;
/** free space beside the text, in pixels */
export const PADDING = 2;
const SMALLEST = 4;

/** Line breaks of all systems and programs. */
const LINE_END = /\r\n|[\n\v\f\r\x85\u2028\u2029]/;

/** Pieces between which a line can break: words with the blanks before them. A hyphen, a dash or a question mark inside
 *  a word also ends a piece. */
const PIECES = / *[^ ]+?(?:[-–?](?=[\p{L}\p{N}])|(?= |$))/gu;

/** Breaks a text into lines exactly as browsers do, so that the caret of a browser's text field matches these lines.
 *  Tabs count as blanks. */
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

/** Returns the lines of a text box, in the largest font size at which the whole text fits. */
export function linesOf({ text, width, height }: PageSize & { text: string }, widthOf = measureText) {
  const room = width - 2 * PADDING;
  const linesIn = (size: number) =>
    wrap(text, room / size, widthOf).map((line) => ({ text: line, size, width: widthOf(line) * size }));
  const fits = (size: number) => {
    const lines = linesIn(size);
    const isHighEnough = lines.length === 1 || lines.length * size * LINE_HEIGHT <= height;
    return isHighEnough && lines.every((line) => line.width <= room);
  };
  // Binary search for the largest font size that fits.
  let [size, tooLarge] = [SMALLEST, fontSizeOf(height) + 1];
  while (tooLarge - size > 1) {
    const middle = (size + tooLarge) >> 1;
    if (fits(middle)) size = middle;
    else tooLarge = middle;
  }
  const lines = linesIn(size);
  const lineHeight = size * LINE_HEIGHT;
  const top = Math.max(0, (height - lines.length * lineHeight) / 2);
  // `middle` is the distance from the box's top to the middle of the line.
  return lines.map((line, index) => ({ ...line, left: PADDING, middle: top + (index + 0.5) * lineHeight }));
}

/** Returns whether text extends beyond a box of this size. */
export const runsOver = (lines: ReturnType<typeof linesOf>, { width, height }: PageSize): boolean =>
  lines.some((line) => line.left + line.width > width || line.middle + line.size / 2 > height);
