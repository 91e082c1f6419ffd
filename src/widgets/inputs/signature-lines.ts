import { ObservableObject } from '../../toolkit';

type Point = [x: number, y: number];

interface Size {
  width: number;
  height: number;
}

/** How far an arrow key draws, in pixels. */
const KEY_STEP = 8;
const ARROWS: Record<string, Point> = {
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
};

export const STROKE_WIDTH = 2;

const round = (value: number) => Math.round(value * 10) / 10;

/** As an SVG path. A touch without a movement leaves a dot. */
export const pathOf = (stroke: Point[]): string =>
  `M${stroke.map((point) => point.join(' ')).join('L')}${stroke.length === 1 ? 'h0.1' : ''}`;

/** Fits a drawing into another size, in the middle and with its proportions. */
export function fit(strokes: Point[][], from: Size, to: Size): Point[][] {
  const scale = Math.min(to.width / from.width, to.height / from.height);
  const left = (to.width - from.width * scale) / 2;
  const top = (to.height - from.height * scale) / 2;
  return strokes.map((stroke) => stroke.map(([x, y]): Point => [round(left + x * scale), round(top + y * scale)]));
}

/** What somebody draws to sign, with a pointer or with the arrow keys. */
export class SignatureLines extends ObservableObject {
  strokes: Point[][] = [];
  /** of the field, in pixels */
  size: Size = { width: 0, height: 0 };
  #isDrawing = false;
  /** as it was before the field got other sizes */
  #drawn?: Pick<SignatureLines, 'size' | 'strokes'>;

  /** The phone may be turned: what is drawn already keeps its form, and there is room beside it. */
  resize(size: Size): void {
    // While the field is hidden it has none.
    if (!size.width || !size.height) return;
    // Fitted again and again, it would get smaller each time.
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

  /** Whoever has no pointer draws with the arrows, from the middle. Answers false for other keys. */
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
