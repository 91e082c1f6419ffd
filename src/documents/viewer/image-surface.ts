import type { Place } from './model/place';

export const MEASURES = ['measureLength', 'measureAngle', 'pixelProbe', 'ellipticalRoi', 'rectangleRoi'] as const;
export type Measure = (typeof MEASURES)[number];

/** Draws the pictures of one viewport: with the browser itself or, for medical pictures, with the imaging library. */
export interface ImageSurface {
  /** Resolves when the picture is visible. */
  show(index: number): Promise<void>;
  place(place: Place): void;
  /** Changes the contrast and the brightness while the user drags. `right` and `down` say how far the drag has moved
   *  since the last call, as a fraction of the viewport's size (1 is the full width or height). `right` changes the
   *  contrast, `down` the brightness. */
  changeWindow(right: number, down: number): void;
  invert(): void;
  /** Fits the picture to the viewport's new size. */
  resize(): void;
  /** Selects what a drag measures; `undefined` ends measuring. Missing for pictures without a scale. */
  measure?(measure: Measure | undefined): void;
  /** Removes the measurement that is being drawn. */
  cancelMeasure?(): void;
  /** pictures per second, if the series is a recording that states it */
  frameRate?: number;
  dispose(): void;
}

/** Files of one group, in the order in which a surface shows them. */
export interface SurfaceFiles {
  ids: string[];
  /** Resolves with the file of `ids[index]`. */
  read(index: number): Promise<Blob>;
  /** Called with the number of files that have arrived, while others are still loading. */
  onArrived(count: number): void;
}
