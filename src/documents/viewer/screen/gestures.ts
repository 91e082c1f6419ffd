import type { Point } from '../model/place';

interface Handled {
  /** Returns whether `drag` handles drags with this mouse button. If not, the imaging library handles them. A drag with
   *  one finger counts as button 0. */
  mayDrag(button: number): boolean;
  /** Called when a second finger touches the element. What the first finger has begun must be cancelled. */
  startPinch(): void;
  drag(by: Point, button: number): void;
  /** `point` is relative to the middle of the element. */
  zoom(factor: number, point: Point): void;
  move(by: Point): void;
  /** Called after a double tap or a double click. */
  doubleTap(point: Point): void;
  turnWheel(steps: number, point: Point, isZoom: boolean): void;
}

const DOUBLE_TAP = { time: 300, distance: 30 };
/** pixels that a mouse wheel scrolls in one step */
const STEP = 100;

/** Handles pointers and the mouse wheel on `element`. One pointer drags. Two fingers zoom and move at the same time,
 *  whichever tool is selected. */
export function followPointers(element: HTMLElement, handled: Handled): void {
  const pointers = new Map<number, Point>();
  let button = 0;
  let tap: (Point & { time: number }) | undefined;
  let hasMoved = false;
  let turned = 0;

  const fromMiddle = ({ x, y }: Point): Point => {
    const box = element.getBoundingClientRect();
    return { x: x - box.left - box.width / 2, y: y - box.top - box.height / 2 };
  };
  const pinch = () => {
    const [a, b] = [...pointers.values()] as [Point, Point];
    return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, distance: Math.hypot(a.x - b.x, a.y - b.y) || 1 };
  };

  // Capturing listeners run before the imaging library's tools, which must never see a second finger.
  const options = { capture: true };
  element.addEventListener(
    'pointerdown',
    (event) => {
      if ((event.target as Element).closest('button, input')) return;
      if (!pointers.size) {
        button = event.button;
        hasMoved = false;
      }
      pointers.set(event.pointerId, { x: event.clientX, y: event.clientY });
      if (pointers.size === 2) handled.startPinch();
      if (pointers.size > 1 || handled.mayDrag(button)) element.setPointerCapture(event.pointerId);
    },
    options,
  );
  element.addEventListener(
    'touchstart',
    (event) => {
      if (event.touches.length > 1) event.stopPropagation();
    },
    { capture: true, passive: true },
  );
  element.addEventListener(
    'pointermove',
    (event) => {
      const before = pointers.get(event.pointerId);
      if (!before) return;
      const now = { x: event.clientX, y: event.clientY };
      const by = { x: now.x - before.x, y: now.y - before.y };
      if (Math.hypot(by.x, by.y) > 3) hasMoved = true;
      if (pointers.size === 2) {
        const old = pinch();
        pointers.set(event.pointerId, now);
        const next = pinch();
        handled.move({ x: next.x - old.x, y: next.y - old.y });
        handled.zoom(next.distance / old.distance, fromMiddle(next));
        hasMoved = true;
        return;
      }
      pointers.set(event.pointerId, now);
      if (pointers.size === 1 && handled.mayDrag(button)) handled.drag(by, button);
    },
    options,
  );
  const end = (event: PointerEvent) => {
    if (!pointers.delete(event.pointerId) || event.type !== 'pointerup' || pointers.size) return;
    const { clientX: x, clientY: y, timeStamp: time } = event;
    if (hasMoved || button || !handled.mayDrag(0)) {
      tap = undefined;
    } else if (tap && time - tap.time < DOUBLE_TAP.time && Math.hypot(x - tap.x, y - tap.y) < DOUBLE_TAP.distance) {
      tap = undefined;
      handled.doubleTap(fromMiddle({ x, y }));
    } else {
      tap = { x, y, time };
    }
  };
  element.addEventListener('pointerup', end, options);
  element.addEventListener('pointercancel', end, options);
  element.addEventListener('contextmenu', (event) => event.preventDefault());

  element.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      const point = fromMiddle({ x: event.clientX, y: event.clientY });
      // Touch pads report small parts of a step, so these are added up. With a `deltaMode`, the browser reports lines
      // and not pixels; a line counts as 33 pixels.
      turned += (event.deltaMode ? event.deltaY * 33 : event.deltaY) / STEP;
      const steps = event.ctrlKey ? turned : Math.trunc(turned);
      if (!steps) return;
      turned -= steps;
      handled.turnWheel(steps, point, event.ctrlKey);
    },
    { passive: false },
  );
}
