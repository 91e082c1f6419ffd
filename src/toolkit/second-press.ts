/** Milliseconds within which a hand that presses twice does so. */
const TOGETHER = 500;
/** How far apart the two may be. */
const NEAR = 30;

const CONTROL = 'a, button, input, label, select, summary, textarea, .ion-focusable, [role="button"]';

/** Markup writes "#" where only a handler counts. */
const isLink = (target: EventTarget) => target instanceof Element && target.matches('a[href]:not([href="#"])');

/** A hand that trembles meets another part of the same control. */
const controlOf = (target: EventTarget | null) => (target instanceof Element && target.closest(CONTROL)) || target;

/** Neither gone nor covered. */
const isAt = (control: EventTarget | null, x: number, y: number) =>
  controlOf(document.elementFromPoint(x, y)) === control;

/** The first press has opened another view, which isn't there yet. */
const isLeft = (target: EventTarget | null) => target instanceof Element && Boolean(target.closest('.is-passing'));

function isInSight(control: EventTarget | null): boolean {
  const { height, left, top, width } = (control as Element).getBoundingClientRect();
  return isAt(control, left + width / 2, top + height / 2);
}

function drop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** What comes under the finger or the focus because of a press isn't meant by the second half of that press. So of two
 *  presses together, the second counts only on what the first one pressed, or beside it while that is still there, and not
 *  in a view that is being left. Links and forms lead on, and do so once: the "Back" or "Send" that stays is that of the next
 *  page or question. Scripts and screen readers press without a pointer, and always count. */
export function guardSecondPresses(): void {
  let counted: { control: EventTarget | null; x: number; y: number } | undefined;
  let pressedAt = 0;
  let isMouse = false;
  /** A press can raise more than one click, as on the label of a box. */
  let isDropped: boolean | undefined;
  let isSecond = false;
  /** The first press has followed a link or sent a form. */
  let hasLedOn = false;

  let key = '';
  let focused: EventTarget | null;
  let typedAt = 0;

  function isStray({ clientX: x, clientY: y, detail, target, timeStamp }: MouseEvent): boolean {
    const control = controlOf(target);
    const isNear =
      counted !== undefined && timeStamp - pressedAt < TOGETHER && Math.hypot(x - counted.x, y - counted.y) < NEAR;
    // Browsers count the presses of a mouse, by the time that its owner has set, but only while it stands still.
    isSecond = isNear || (isMouse && detail > 1);
    pressedAt = timeStamp;
    if (isSecond && (hasLedOn || isLeft(target))) return true;
    if (isSecond && counted && control !== counted.control && !isAt(counted.control, counted.x, counted.y)) return true;
    counted = { control, x, y };
    hasLedOn = false;
    return false;
  }

  addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      isMouse = pointerType === 'mouse';
      isDropped = undefined;
      key = '';
    },
    true,
  );
  // It would take the focus away from the entry that has just come.
  for (const part of ['mousedown', 'click'] as const)
    addEventListener(
      part,
      (event) => {
        if (event.detail === 0) return;
        isDropped ??= isStray(event);
        // The view may have been left since the button went down.
        if (isDropped || (isSecond && isLeft(event.target))) drop(event);
      },
      true,
    );
  // Any other key between them may have moved the focus on purpose, and presses with a key between them are two.
  addEventListener(
    'keydown',
    (event) => {
      counted = undefined;
      const control = controlOf(event.target);
      const isSecond = event.key === key && (event.repeat || event.timeStamp - typedAt < TOGETHER);
      typedAt = event.timeStamp;
      if (isSecond && (hasLedOn || isLeft(control) || (control !== focused && !isInSight(focused)))) {
        drop(event);
        return;
      }
      key = event.key === 'Enter' || event.key === ' ' ? event.key : '';
      focused = control;
      hasLedOn = false;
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
