export interface Point {
  x: number;
  y: number;
}

interface Zoomed {
  scale(): number;
  /** Changes the scale while the content stays in place at `point`. */
  zoomAt(point: Point, scale: number): void;
}

const DOUBLE_TAP = { time: 300, distance: 30 };
/** factor by which a double tap enlarges; turning the wheel by 300 pixels changes the size by the same factor */
const CLOSER = 2.5;

const between = ([a, b]: Touch[]): Point & { distance: number } => ({
  x: (a!.clientX + b!.clientX) / 2,
  y: (a!.clientY + b!.clientY) / 2,
  distance: Math.hypot(a!.clientX - b!.clientX, a!.clientY - b!.clientY),
});

/** Zooms the document with fingers or the mouse wheel. The browser's own zoom would also enlarge the toolbars. */
export function followFingers(element: HTMLElement, zoomed: Zoomed): void {
  let pinch: { distance: number; scale: number } | undefined;
  let tap: (Point & { time: number }) | undefined;
  let overview: number | undefined;
  let hasMoved = false;

  // A busy phone may report only the end of a quick movement. So the distance between the fingers is stored as soon as
  // they touch the screen.
  element.addEventListener('touchstart', ({ touches }) => {
    hasMoved = false;
    if (touches.length === 2) pinch = { distance: between([...touches]).distance, scale: zoomed.scale() };
  });
  element.addEventListener(
    'touchmove',
    (event) => {
      hasMoved = true;
      if (!pinch || event.touches.length !== 2) return;
      event.preventDefault();
      const { distance, ...middle } = between([...event.touches]);
      zoomed.zoomAt(middle, (pinch.scale * distance) / pinch.distance);
    },
    { passive: false },
  );

  element.addEventListener('touchend', (event) => {
    pinch = undefined;
    if (hasMoved || event.touches.length || (event.target as Element).closest('.box')) {
      tap = undefined;
      return;
    }
    const { clientX: x, clientY: y } = event.changedTouches[0]!;
    const isSecond =
      tap && event.timeStamp - tap.time < DOUBLE_TAP.time && Math.hypot(x - tap.x, y - tap.y) < DOUBLE_TAP.distance;
    if (!isSecond) {
      tap = { x, y, time: event.timeStamp };
      return;
    }
    tap = undefined;
    event.preventDefault();
    const scale = zoomed.scale();
    const isClose = overview !== undefined && scale > overview * 1.1;
    if (!isClose) overview = scale;
    zoomed.zoomAt({ x, y }, isClose ? overview! : scale * CLOSER);
  });

  element.addEventListener(
    'wheel',
    (event) => {
      // When somebody pinches on a touch pad, browsers report it as a turn of the wheel with "Ctrl" pressed. Without
      // "Ctrl", the wheel only scrolls.
      if (!event.ctrlKey) return;
      event.preventDefault();
      zoomed.zoomAt({ x: event.clientX, y: event.clientY }, zoomed.scale() * CLOSER ** (-event.deltaY / 300));
    },
    { passive: false },
  );
}
