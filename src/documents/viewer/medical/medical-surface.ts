/*
 * Draws the slices of one group in a viewport of the shared engine. `show` decodes the requested
 * file before handing its id to the viewport, and the first success starts a background pass that
 * decodes the remaining slices through the same cache. Closing can happen during any of these
 * waits, so a flag set by `dispose` is checked after them.
 */
import { Enums, type Types } from '@cornerstonejs/core';
import type { ImageSurface, Measure, SurfaceFiles } from '../image-surface';
import type { Place } from '../model/place';
import { Measuring } from './measuring';
import { decode, engine, frameRateOf, imageId } from './medical-library';

/**
 * Makes viewport ids unique, because the single engine and the tool groups tell viewports apart by
 * id.
 */
let count = 0;

/** Surface for a medical picture or series. The imaging library draws it from the original files. */
export class MedicalSurface implements ImageSurface {
  readonly #id = `viewport-${++count}`;
  readonly #viewport: Types.IStackViewport;
  readonly #measuring: Measuring;
  #isShown = false;
  #isClosed = false;

  constructor(
    element: HTMLDivElement,
    private readonly files: SurfaceFiles,
  ) {
    engine.enableElement({ viewportId: this.#id, type: Enums.ViewportType.STACK, element });
    this.#viewport = engine.getViewport<Types.IStackViewport>(this.#id);
    this.#measuring = new Measuring(this.#id, engine.id, element);
  }

  async show(index: number): Promise<void> {
    await this.#decode(index);
    if (this.#isClosed) return;
    // The first call hands over the ids of all slices; later calls just move within that stack.
    if (this.#isShown) await this.#viewport.setImageIdIndex(index);
    else await this.#viewport.setStack(this.files.ids.map(imageId), index);
    // `dispose` may have run during the wait, and the engine then no longer has this viewport to
    // render.
    if (this.#isClosed) return;
    this.#viewport.render();
    if (!this.#isShown) void this.#fetchOthers();
    this.#isShown = true;
  }

  get frameRate(): number | undefined {
    return frameRateOf(this.files.ids[0]!);
  }

  place({ zoom, x, y }: Place): void {
    this.#viewport.setZoom(zoom);
    this.#viewport.setPan([x, y]);
    this.#viewport.render();
  }

  changeWindow(right: number, down: number): void {
    const { voiRange } = this.#viewport.getProperties();
    if (!voiRange) return;
    const width = voiRange.upper - voiRange.lower;
    // Dragging down shifts the centre by a share of the width, and dragging right by 1 makes the
    // width four times as large. From 0 to 400, `right` 0.5 and `down` 0.25 give centre 300 and
    // width 800, so -100 to 700.
    const centre = voiRange.lower + width / 2 + down * width;
    const half = Math.max(1, width * 4 ** right) / 2;
    this.#viewport.setProperties({ voiRange: { lower: centre - half, upper: centre + half } });
    this.#viewport.render();
  }

  invert(): void {
    this.#viewport.setProperties({ invert: !this.#viewport.getProperties().invert });
    this.#viewport.render();
  }

  resize(): void {
    engine.resize(true, false);
  }

  measure(measure: Measure | undefined): void {
    this.#measuring.choose(measure);
  }

  cancelMeasure(): void {
    this.#measuring.cancel();
  }

  dispose(): void {
    this.#isClosed = true;
    this.#measuring.dispose();
    engine.disableElement(this.#id);
  }

  #decode(index: number): Promise<void> {
    return decode(this.files.ids[index]!, () => this.files.read(index));
  }

  /** Loads the other slices one by one, so that a slice which the user selects meanwhile doesn't wait for all of
   *  them. */
  async #fetchOthers(): Promise<void> {
    // Counts successes, not positions: if the second of three slices fails, the reports are 1 and
    // 2.
    let arrived = 0;
    for (const index of this.files.ids.keys()) {
      if (this.#isClosed) return;
      // A failure is ignored here: `show` tries again and reports the error when the user selects the slice.
      const isThere = await this.#decode(index).then(
        () => true,
        () => false,
      );
      if (isThere) this.files.onArrived(++arrived);
    }
  }
}
