import { LineCapStyle, LineJoinStyle, type PDFFont, type PDFPage, rgb, setLineJoin } from 'pdf-lib';
import { measureText } from '../boxes/measure-text';
import type { PlacedBox } from '../boxes/placed-box';
import { linesOf } from '../boxes/text-lines';
import { fit, INK, pathOf, STROKE_WIDTH, sizeOf } from '../signature/strokes';

const [red = 0, green = 0, blue = 0] = INK.match(/\w\w/g)!.map((part) => Number.parseInt(part, 16) / 255);
const ink = rgb(red, green, blue);

/** What the font says of its letters' height, in parts of their size: the middle of a line lies between both. */
const [ABOVE, BELOW] = [0.905, 0.212];

/** As fonts have them: one sign for each letter, and one kind of blank. */
export const writable = (text: string): string => text.normalize('NFC').replace(/\s/gu, ' ');

/** Writes what is in the boxes as text and lines, exactly where the screen shows it. */
export function writeBoxes(page: PDFPage, height: number, boxes: PlacedBox[], font?: PDFFont): void {
  for (const box of boxes)
    if (box.viewBox) writeSignature(page, height, box);
    else if (font) writeText(page, height, box, font);
}

function writeText(page: PDFPage, height: number, box: PlacedBox, font: PDFFont): void {
  for (const line of linesOf(box, measureText)) {
    const text = writable(line.text);
    // The screen's font may be narrower.
    const size = Math.min(line.size, line.width / font.widthOfTextAtSize(text, 1) || 0);
    const base = box.top + line.middle + (size * (ABOVE - BELOW)) / 2;
    if (text.trim()) page.drawText(text, { x: box.left + line.left, y: height - base, size, font, color: ink });
  }
}

function writeSignature(page: PDFPage, pageHeight: number, box: PlacedBox): void {
  const { signature, viewBox, width, height, left, top } = box;
  const from = sizeOf(viewBox);
  const path = fit(signature, from, { width, height }).map(pathOf).join('');
  page.pushOperators(setLineJoin(LineJoinStyle.Round));
  page.drawSvgPath(path, {
    x: left,
    y: pageHeight - top,
    borderColor: ink,
    borderWidth: STROKE_WIDTH * Math.min(width / from.width, height / from.height),
    borderLineCap: LineCapStyle.Round,
  });
}
