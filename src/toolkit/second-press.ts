/** Longest time between the two presses of a double press, in milliseconds. */
const TOGETHER = 500;
/** Largest distance between the two presses of a double press, in pixels. */
const NEAR = 30;

const CONTROL = 'a, button, input, label, select, summary, textarea, .ion-focusable, [role="button"]';

/** Returns whether the target is a link to somewhere. "#" alone is a placeholder in links whose own click handler does
 *  the work. */
const isLink = (target: EventTarget) => target instanceof Element && target.matches('a[href]:not([href="#"])');

/** Returns the whole control that contains the target, because a trembling hand may hit another part of it the second
 *  time. */
const controlOf = (target: EventTarget | null) => (target instanceof Element && target.closest(CONTROL)) || target;

interface Press {
  control: EventTarget | null;
  /** pressed key; empty for a mouse or a finger */
  key: string;
  /** Number of mouse clicks in quick succession: 2 for a double click at the speed that is set in the user's system.
   *  Always 0 for a finger or a key. */
  count: number;
  time: number;
  x: number;
  y: number;
}

/** Returns whether the control is still visible and, if a mouse or a finger pressed it, still at `x` and `y`. */
function isThere({ control, key, x, y }: Press): boolean {
  const { height, left, top, width } = (control as Element).getBoundingClientRect();
  const found = key ? document.elementFromPoint(left + width / 2, top + height / 2) : document.elementFromPoint(x, y);
  return controlOf(found) === control;
}

/** Returns whether the target lies in a view that is being left, because the first press has opened another one. */
const isLeft = (target: EventTarget | null) => target instanceof Element && Boolean(target.closest('.is-passing'));

function drop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Debounce for the whole page: protects it from accidental double presses. The second of two quick presses is dropped
 *  if the first one has removed its control, followed a link, sent a form or opened another view. The second press
 *  would then hit something that the user didn't mean. */
export function guardSecondPresses(): void {
  /** the last press that wasn't dropped */
  let counted: Press | undefined;
  /** True after a press on a link or "Send". A quick second press is then dropped: it could hit the next page. */
  let hasLedOn = false;
  let isSecond = false;

  /** Returns whether to drop a press. `isHeld`: the key is held down and repeats. */
  function isStray(press: Press, isHeld = false): boolean {
    const last = counted?.key === press.key ? counted : undefined;
    isSecond =
      last !== undefined &&
      (isHeld ||
        (press.count > 1 && press.count === last.count + 1) ||
        (press.time - last.time < TOGETHER && Math.hypot(press.x - last.x, press.y - last.y) < NEAR));
    if (last && isSecond && (hasLedOn || isLeft(press.control) || (press.control !== last.control && !isThere(last))))
      return true;
    counted = press;
    hasLedOn = false;
    return false;
  }

  let isMouse = false;
  /** Decision about the current press, made only once: a press on a checkbox's label fires two clicks. */
  let isDropped: boolean | undefined;
  addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      isMouse = pointerType === 'mouse';
      isDropped = undefined;
    },
    true,
  );
  // `mousedown` is dropped as well, because it would take the focus from an input that has just appeared.
  for (const part of ['mousedown', 'click'] as const)
    addEventListener(
      part,
      (event) => {
        const { clientX: x, clientY: y, detail, target, timeStamp: time } = event;
        // Clicks by scripts and screen readers are never dropped.
        if (detail === 0) return;
        isDropped ??= isStray({ control: controlOf(target), key: '', count: isMouse ? detail : 0, time, x, y });
        // `isStray` has already checked whether the view with the pressed control is being left, but that was at the
        // `mousedown` of the second press. If the first press opens another view slowly, the view may be left only
        // after that check. So it is checked again here, at the `click`.
        if (isDropped || (isSecond && isLeft(target))) drop(event);
      },
      true,
    );
  addEventListener(
    'keydown',
    (event) => {
      const { key, repeat, target, timeStamp: time } = event;
      // A press after Tab or an arrow key is never dropped, because the user has chosen that control on purpose.
      if (key !== 'Enter' && key !== ' ') counted = undefined;
      else if (isStray({ control: controlOf(target), key, count: 0, time, x: 0, y: 0 }, repeat)) drop(event);
    },
    true,
  );
  for (const part of ['click', 'submit'] as const)
    addEventListener(
      part,
      (event) => {
        hasLedOn ||= part === 'submit' || event.composedPath().some(isLink);
      },
      true,
    );
}
