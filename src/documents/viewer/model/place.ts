/** Where the picture lies in its viewport. */
export interface Place {
  /** 1 fills the viewport */
  zoom: number;
  /** pixels by which its middle is away from that of the viewport */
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

/** `point`, seen from the viewport's middle, stays where it is. */
export function zoomAt({ zoom, x, y }: Place, factor: number, point: Point = { x: 0, y: 0 }): Place {
  const next = Math.min(LARGEST, Math.max(SMALLEST, zoom * factor));
  const change = next / zoom;
  return { zoom: next, x: point.x - (point.x - x) * change, y: point.y - (point.y - y) * change };
}

/** A part of the picture stays in sight: nobody looks for it in the dark. */
export function moveBy({ zoom, x, y }: Place, by: Point, { width, height }: { width: number; height: number }): Place {
  const within = (value: number, size: number) => {
    const most = (Math.max(1, zoom) * size) / 2;
    return Math.min(most, Math.max(-most, value));
  };
  return { zoom, x: within(x + by.x, width), y: within(y + by.y, height) };
}
