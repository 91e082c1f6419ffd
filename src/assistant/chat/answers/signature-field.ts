import { ObservableObject } from '../../../toolkit';

export type Point = [x: number, y: number];

const DECLARATION = '<?xml version="1.0" standalone="no"?>\r\n';
const NAMESPACES = 'xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"';

/** How far an arrow key draws, in pixels. */
const KEY_STEP = 8;
const ARROWS: Record<string, Point> = {
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
};

const round = (value: number) => Math.round(value * 10) / 10;

/** What is drawn in a box, as a picture that is made of numbers only. */
export class SignatureField extends ObservableObject {
  readonly signatureSettings = {
    stroke: '#000',
    'stroke-width': 2,
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
    fill: 'none',
  } as const;
  strokes: Point[][] = [];
  /** of the box, in pixels */
  size = { width: 0, height: 0 };
  #isDrawing = false;

  start(x: number, y: number): void {
    this.#isDrawing = true;
    this.strokes.push([[round(x), round(y)]]);
  }

  move(x: number, y: number): void {
    if (this.#isDrawing) this.strokes.at(-1)!.push([round(x), round(y)]);
  }

  end(): void {
    this.#isDrawing = false;
  }

  /** Whoever has no pointer draws with the arrows, from the middle. Answers false for other keys. */
  drawWithKey(key: string): boolean {
    const step = ARROWS[key];
    if (!step) return false;
    const { height, width } = this.size;
    const stroke = this.strokes.at(-1);
    const [x, y] = stroke?.at(-1) ?? [width / 2, height / 2];
    if (!stroke) this.strokes.push([[x, y]]);
    const within = (value: number, end: number) => Math.min(Math.max(value, 0), end);
    this.strokes.at(-1)!.push([within(x + step[0], width), within(y + step[1], height)]);
    return true;
  }

  clear(): void {
    this.strokes = [];
  }

  /** A point alone is a line to itself: the round ends make it a dot. */
  pathOf = ([first, ...others]: Point[]): string => `M${first} L${others.length ? others.join(' ') : first}`;

  /** The picture as an address; nothing for an empty box. */
  toDataAddress(): string | undefined {
    if (!this.strokes.length) return undefined;
    const { height, width } = this.size;
    const settings = Object.entries(this.signatureSettings).map(([name, value]) => `${name}="${value}"`);
    const paths = this.strokes.map((stroke) => `<path d="${this.pathOf(stroke)}" ${settings.join(' ')}/>`);
    const picture = `<svg ${NAMESPACES} viewBox="0 0 ${width} ${height}">${paths.join('')}</svg>`;
    return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(DECLARATION + picture)}`;
  }
}
