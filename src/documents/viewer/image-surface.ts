import type { Place } from './model/place';

export const MEASURES = ['measureLength', 'measureAngle', 'pixelProbe', 'ellipticalRoi', 'rectangleRoi'] as const;
export type Measure = (typeof MEASURES)[number];

/** All that a viewport needs of whatever draws its pictures: the browser itself, or the library for medical ones. */
export interface ImageSurface {
  /** Resolves when the picture is seen. */
  show(index: number): Promise<void>;
  place(place: Place): void;
  /** Contrast and brightness: a drag to the right and down, in parts of the viewport. */
  changeWindow(right: number, down: number): void;
  invert(): void;
  /** The viewport has another size. */
  resize(): void;
  /** Only medical pictures have a scale. From now on a drag draws this measure; nothing ends that. */
  measure?(measure: Measure | undefined): void;
  /** Drops the one that is being drawn. */
  cancelMeasure?(): void;
  /** pictures a second, when the series is a recording that says so */
  frameRate?: number;
  dispose(): void;
}

/** What a surface draws: the files of one group, in order. */
export interface SurfaceFiles {
  ids: string[];
  /** `index` among the ids */
  read(index: number): Promise<Blob>;
  /** How many are there, while the others still arrive. */
  onArrived(count: number): void;
}
