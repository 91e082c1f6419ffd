import { fontSizeOf } from './placed-box';

/** Width of a text in letters of size 1. */
export type Measure = (text: string) => number;

export const LINE_HEIGHT = 1.1;
/** free space beside the text */
export const PADDING = 2;

const SMALLEST = 4;

/** Breaks a text between words where the next one has no room. */
function wrap(text: string, room: number, widthOf: Measure): string[] {
  return text.split('\n').flatMap((paragraph) => {
    const lines: string[] = [];
    let line = '';
    for (const word of paragraph.split(' ')) {
      const longer = line ? `${line} ${word}` : word;
      if (line && widthOf(longer) > room) {
        lines.push(line);
        line = word;
      } else line = longer;
    }
    return [...lines, line];
  });
}

/** Letters fill the height of their box, and get smaller before anything of a long answer is lost. */
export function fitText(text: string, width: number, height: number, widthOf: Measure) {
  const room = width - 2 * PADDING;
  let size = Math.max(SMALLEST, fontSizeOf(height));
  for (; size > SMALLEST; size--) {
    const lines = wrap(text, room / size, widthOf);
    const isHighEnough = lines.length === 1 || lines.length * size * LINE_HEIGHT <= height;
    if (isHighEnough && lines.every((line) => widthOf(line) * size <= room)) return { size, lines };
  }
  return { size, lines: wrap(text, room / size, widthOf) };
}
