import { ObservableObject } from '../../../toolkit';
import type { Stroke } from '../../model/pdf-boxes';
import type { PlacedBox } from '../boxes/placed-box';
import { fit, sizeOf, tenth } from './strokes';

/** The large surface on which one box is signed. */
export class SignatureDrawing extends ObservableObject {
  strokes: Stroke[] = [];
  #size = { width: 0, height: 0 };
  #isDrawing = false;

  constructor(readonly box: PlacedBox) {
    super();
  }

  /** The surface has its size, perhaps another one than before. A signature that the box has already goes on. */
  resize(width: number, height: number): void {
    if (!width || !height) return;
    const { width: known } = this.#size;
    if (known) this.strokes = fit(this.strokes, this.#size, { width, height });
    else if (this.box.viewBox) this.strokes = fit(this.box.signature, sizeOf(this.box.viewBox), { width, height });
    this.#size = { width, height };
  }

  begin(x: number, y: number): void {
    this.#isDrawing = true;
    this.strokes.push([[tenth(x), tenth(y)]]);
  }

  extend(x: number, y: number): void {
    if (this.#isDrawing) this.strokes.at(-1)!.push([tenth(x), tenth(y)]);
  }

  end(): void {
    this.#isDrawing = false;
  }

  clear(): void {
    this.end();
    this.strokes = [];
  }

  /** Puts the signature into its box. */
  finish(): void {
    const { width, height } = this.#size;
    this.box.signature = this.strokes;
    this.box.viewBox = this.strokes.length ? `0 0 ${Math.round(width)} ${Math.round(height)}` : '';
  }
}
