import { fitText, LINE_HEIGHT, type Measure, PADDING } from './fit-text';
import type { PlacedBox } from './placed-box';

interface Line {
  text: string;
  size: number;
  width: number;
  left: number;
  /** middle of the line, from the top of the box */
  middle: number;
}

/** The lines of a text box as they stand in it: in the middle of its height. */
export function linesOf({ text, width, height }: PlacedBox, widthOf: Measure): Line[] {
  const { size, lines } = fitText(text, width, height, widthOf);
  const lineHeight = size * LINE_HEIGHT;
  const top = Math.max(0, (height - lines.length * lineHeight) / 2);
  return lines.map((line, index) => ({
    text: line,
    size,
    width: widthOf(line) * size,
    left: PADDING,
    middle: top + (index + 0.5) * lineHeight,
  }));
}
