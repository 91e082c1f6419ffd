/*
 * Paints one box onto a canvas whose units are page pixels. `drawBox` moves the origin to the
 * box's corner, so the text and signature branches work in the box's own coordinates, and it
 * undoes all their context settings afterwards.
 */
import { fit, pathOf, STROKE_WIDTH } from '../../../widgets/inputs/signature-lines';
import { fontFamily } from '../boxes/measure-text';
import type { PlacedBox } from '../boxes/placed-box';
import { linesOf } from '../boxes/text-lines';
import { INK, sizeOf } from '../signature/strokes';

/** Draws the content of a box exactly where the screen shows it. */
export function drawBox(context: CanvasRenderingContext2D, box: PlacedBox): void {
  context.save();
  context.translate(box.left, box.top);
  if (box.type === 'text') drawText(context, box);
  else if (box.viewBox) drawSignature(context, box);
  context.restore();
}

function drawText(context: CanvasRenderingContext2D, box: PlacedBox): void {
  context.fillStyle = INK;
  context.textRendering = 'geometricPrecision';
  for (const { text, size, left, middle } of linesOf(box)) {
    context.font = `${size}px ${fontFamily()}`;
    const { fontBoundingBoxAscent: above, fontBoundingBoxDescent: below } = context.measureText(text);
    // `fillText` places the baseline, but `middle` is the line's centre. With 15 above and 5
    // below, the baseline goes 5 lower, so the letters' box reaches 10 to either side.
    context.fillText(text, left, middle + (above - below) / 2);
  }
}

function drawSignature(context: CanvasRenderingContext2D, { signature, viewBox, width, height }: PlacedBox): void {
  const from = sizeOf(viewBox);
  // A stroke may leave the signature field. It is cut off at the edge, as on the screen.
  context.beginPath();
  context.rect(0, 0, width, height);
  // Stays in force until `drawBox` restores the context; without that, later boxes would be
  // clipped too.
  context.clip();
  context.strokeStyle = INK;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.lineWidth = STROKE_WIDTH * Math.min(width / from.width, height / from.height);
  for (const stroke of fit(signature, from, { width, height })) context.stroke(new Path2D(pathOf(stroke)));
}
