import type { Directive } from 'vue';
import { isFocusFree } from './focused-control';

const CONTROLS = 'button:not(:disabled), a[href], .ion-focusable';

/** Focuses a control, or the real button in its shadow tree. An element that can't have the focus by itself is made
 *  focusable for scripts first. */
function focusInside(control?: HTMLElement): void {
  const element = control?.shadowRoot?.querySelector<HTMLElement>('button, a') ?? control;
  if (element && element.tabIndex < 0) element.tabIndex = -1;
  element?.focus({ preventScroll: true });
}

/** Returns a function that focuses the next control. Call that function when `control` has been removed. */
export function neighboursOf(control: Element, place: Element, rows?: string): () => void {
  const find = () => [...place.querySelectorAll<HTMLElement>(rows ?? CONTROLS)];
  const isBefore = (other: Node) => control.compareDocumentPosition(other) === Node.DOCUMENT_POSITION_PRECEDING;
  const before = new Set(find().filter(isBefore));
  const article = control.closest('article');
  return () => {
    const controls = find();
    const last = controls.findLastIndex((one) => before.has(one));
    // The focused control has just been removed, often because the user pressed Enter on it. If no control follows it,
    // the one before it gets the focus, but only in a list (`rows`). In a whole view, that control could be the "Back"
    // button, and pressing Enter once more would close the view.
    const next = controls[last + 1] ?? (rows && !article ? controls[last] : undefined);
    // Keeps the focus in the same message (`article`), because Enter could press a button of the next message.
    const isLeft = article?.isConnected && article.childElementCount > 0;
    focusInside(isLeft && !article.contains(next ?? null) ? article : next);
  };
}

/** Directive: when the focused control is removed, a neighbour that matches the selector `value` gets the focus. A list
 *  with "Delete" buttons must exclude them in `value`, because a second press of Enter would delete the next row. */
export const vKeepsFocus: Directive<HTMLElement, string | undefined> = {
  mounted(list, { value = CONTROLS }) {
    let focused: Element | undefined;
    let goOn = () => {};
    list.addEventListener('focusin', ({ target }) => {
      focused = target as Element;
      goOn = neighboursOf(focused, list, value);
    });
    new MutationObserver(() => {
      if (!focused || focused.isConnected || !isFocusFree()) return;
      focused = undefined;
      // The time-out lets the replacement of the old control take the focus itself.
      setTimeout(() => isFocusFree() && goOn());
    }).observe(list, { childList: true, subtree: true });
  },
};
