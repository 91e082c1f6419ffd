import { fitText, LINE_HEIGHT, PADDING } from '../boxes/fit-text';
import { fontFamily, measureText } from '../boxes/measure-text';
import type { PlacedBox } from '../boxes/placed-box';
import { fit, INK, pathOf, STROKE_WIDTH, sizeOf } from '../signature/strokes';

export const TEXT_COLOR = '#10245c';

/** Draws what is in a box exactly where the screen shows it. */
export function drawBox(context: CanvasRenderingContext2D, box: PlacedBox): void {
  context.save();
  context.translate(box.left, box.top);
  if (box.type === 'text') drawText(context, box);
  else if (box.viewBox) drawSignature(context, box);
  context.restore();
}

function drawText(context: CanvasRenderingContext2D, { text, width, height }: PlacedBox): void {
  const { size, lines } = fitText(text, width, height, measureText);
  context.font = `${size}px ${fontFamily()}`;
  context.fillStyle = TEXT_COLOR;
  const lineHeight = size * LINE_HEIGHT;
  const top = (height - lines.length * lineHeight) / 2;
  for (const [index, line] of lines.entries()) {
    const { fontBoundingBoxAscent: above, fontBoundingBoxDescent: below } = context.measureText(line);
    context.fillText(line, PADDING, top + (index + 0.5) * lineHeight + (above - below) / 2);
  }
}

function drawSignature(context: CanvasRenderingContext2D, { signature, viewBox, width, height }: PlacedBox): void {
  const from = sizeOf(viewBox);
  context.strokeStyle = INK;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.lineWidth = STROKE_WIDTH * Math.min(width / from.width, height / from.height);
  for (const stroke of fit(signature, from, { width, height })) context.stroke(new Path2D(pathOf(stroke)));
}
