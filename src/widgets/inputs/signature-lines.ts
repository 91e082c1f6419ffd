import { ObservableObject } from '../../toolkit';

type Point = [x: number, y: number];

interface Size {
  width: number;
  height: number;
}

/** pixels that an arrow key draws */
const KEY_STEP = 8;
const ARROWS: Record<string, Point> = {
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
};

export const STROKE_WIDTH = 2;

const round = (value: number) => Math.round(value * 10) / 10;

/** Returns a stroke as an SVG path. A touch without a movement becomes a dot. */
export const pathOf = (stroke: Point[]): string =>
  `M${stroke.map((point) => point.join(' ')).join('L')}${stroke.length === 1 ? 'h0.1' : ''}`;

/** Scales a drawing to another size, centred and with its proportions. */
export function fit(strokes: Point[][], from: Size, to: Size): Point[][] {
  const scale = Math.min(to.width / from.width, to.height / from.height);
  const left = (to.width - from.width * scale) / 2;
  const top = (to.height - from.height * scale) / 2;
  return strokes.map((stroke) => stroke.map(([x, y]): Point => [round(left + x * scale), round(top + y * scale)]));
}

/** Strokes of a signature, drawn with a pointer or the arrow keys. */
export class SignatureLines extends ObservableObject {
  strokes: Point[][] = [];
  /** size of the field in pixels */
  size: Size = { width: 0, height: 0 };
  #isDrawing = false;
  /** original of a scaled drawing; undefined while `strokes` is itself the original */
  #drawn?: Pick<SignatureLines, 'size' | 'strokes'>;

  /** Fits the drawing into the field's new size, for example after the phone was turned. */
  resize(size: Size): void {
    // A hidden field has no size.
    if (!size.width || !size.height) return;
    // Remembers the drawing as the patient made it, and the size that the field had then. For each new size of the
    // field, this original is scaled. If the field's proportions have changed, `fit` leaves a margin beside the
    // drawing. If the already scaled drawing was scaled again, these margins would add up, and the drawing would get
    // smaller and smaller.
    if (!this.#drawn || this.#isDrawing) this.#drawn = { size: this.size, strokes: this.strokes };
    this.strokes = fit(this.#drawn.strokes, this.#drawn.size, size);
    this.size = size;
  }

  start(x: number, y: number): void {
    this.#isDrawing = true;
    this.strokes.push([[round(x), round(y)]]);
  }

  move(x: number, y: number): void {
    if (this.#isDrawing) this.strokes.at(-1)!.push([round(x), round(y)]);
  }

  end(): void {
    this.#isDrawing = false;
    this.#drawn = undefined;
  }

  /** Draws with an arrow key. Continues the last stroke, or begins in the middle of an empty field. Returns false for
   *  other keys. */
  drawWithKey(key: string): boolean {
    const step = ARROWS[key];
    if (!step) return false;
    this.end();
    const { height, width } = this.size;
    const stroke = this.strokes.at(-1);
    const [x, y] = stroke?.at(-1) ?? [width / 2, height / 2];
    if (!stroke) this.strokes.push([[x, y]]);
    const within = (value: number, end: number) => Math.min(Math.max(value, 0), end);
    this.strokes.at(-1)!.push([within(x + step[0], width), within(y + step[1], height)]);
    return true;
  }

  clear(): void {
    this.end();
    this.strokes = [];
  }
}
