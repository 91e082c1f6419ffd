/** Milliseconds within which a hand that presses twice does so. */
const TOGETHER = 500;
/** How far apart the two may be. */
const NEAR = 30;

const CONTROL = 'a, button, input, label, select, summary, textarea, .ion-focusable, [role="button"]';

/** Markup writes "#" where only a handler counts. */
const isLink = (target: EventTarget) => target instanceof Element && target.matches('a[href]:not([href="#"])');

/** A hand that trembles meets another part of the same control. */
const controlOf = (target: EventTarget | null) => (target instanceof Element && target.closest(CONTROL)) || target;

interface Press {
  control: EventTarget | null;
  /** empty for a mouse and a finger */
  key: string;
  /** how many a mouse has made at this place, by the time that its owner has set */
  count: number;
  time: number;
  x: number;
  y: number;
}

/** Neither gone nor covered. The focus follows a control that moves, a finger doesn't. */
function isThere({ control, key, x, y }: Press): boolean {
  const { height, left, top, width } = (control as Element).getBoundingClientRect();
  const found = key ? document.elementFromPoint(left + width / 2, top + height / 2) : document.elementFromPoint(x, y);
  return controlOf(found) === control;
}

/** The first press has opened another view, which isn't there yet. */
const isLeft = (target: EventTarget | null) => target instanceof Element && Boolean(target.closest('.is-passing'));

function drop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** What comes under the finger or the focus because of a press isn't meant by the second half of that press. So of two
 *  presses together, the second counts only on what the first one pressed, or beside it while that is still there, and not
 *  in a view that is being left. Links and forms lead on, and do so once: the "Back" or "Send" that stays is that of the next
 *  page or question. Scripts and screen readers press without a pointer, and always count. */
export function guardSecondPresses(): void {
  /** the last press that wasn't dropped */
  let counted: Press | undefined;
  /** It has followed a link or sent a form. */
  let hasLedOn = false;
  let isSecond = false;

  /** `isHeld`: the key is held down. */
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
  /** A press can raise more than one click, as on the label of a box. */
  let isDropped: boolean | undefined;
  addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      isMouse = pointerType === 'mouse';
      isDropped = undefined;
    },
    true,
  );
  // It would take the focus away from the entry that has just come.
  for (const part of ['mousedown', 'click'] as const)
    addEventListener(
      part,
      (event) => {
        const { clientX: x, clientY: y, detail, target, timeStamp: time } = event;
        if (detail === 0) return;
        isDropped ??= isStray({ control: controlOf(target), key: '', count: isMouse ? detail : 0, time, x, y });
        // The view may have been left since the button went down.
        if (isDropped || (isSecond && isLeft(target))) drop(event);
      },
      true,
    );
  addEventListener(
    'keydown',
    (event) => {
      const { key, repeat, target, timeStamp: time } = event;
      // Any other key between two presses may have moved the focus on purpose.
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
