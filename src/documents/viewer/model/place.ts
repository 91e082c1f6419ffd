/** Zoom and position of a picture in its viewport. */
export interface Place {
  /** 1 fits the whole picture into the viewport */
  zoom: number;
  /** offset of the picture's middle from the viewport's middle, in pixels */
  x: number;
  y: number;
}

export interface Point {
  x: number;
  y: number;
}

export const WHOLE: Readonly<Place> = { zoom: 1, x: 0, y: 0 };

const SMALLEST = 0.5;
const LARGEST = 20;

/** Zooms while the picture stays in place at `point`, which is relative to the viewport's middle. */
export function zoomAt({ zoom, x, y }: Place, factor: number, point: Point = { x: 0, y: 0 }): Place {
  const next = Math.min(LARGEST, Math.max(SMALLEST, zoom * factor));
  const change = next / zoom;
  return { zoom: next, x: point.x - (point.x - x) * change, y: point.y - (point.y - y) * change };
}

/** Moves the picture, but never completely out of the viewport. */
export function moveBy({ zoom, x, y }: Place, by: Point, { width, height }: { width: number; height: number }): Place {
  const within = (value: number, size: number) => {
    const most = (Math.max(1, zoom) * size) / 2;
    return Math.min(most, Math.max(-most, value));
  };
  return { zoom, x: within(x + by.x, width), y: within(y + by.y, height) };
}
