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

/** Returns a function to call after `control` was removed from `place`. That function focuses the replacement of
 *  `control`, or else the next control. `rows`: selector of the elements that may get the focus; by default all
 *  controls. */
export function neighboursOf(control: Element, place: Element, rows?: string): () => void {
  const find = () => [...place.querySelectorAll<HTMLElement>(rows ?? CONTROLS)];
  const isBefore = (other: Node) => control.compareDocumentPosition(other) === Node.DOCUMENT_POSITION_PRECEDING;
  const before = new Set(find().filter(isBefore));
  const article = control.closest('article');
  return () => {
    const controls = find();
    const last = controls.findLastIndex((one) => before.has(one));
    // If the last row of a list was removed, the previous row gets the focus. Other controls don't pass the focus back:
    // the user may already have used the previous button, and Enter would press it again.
    const next = controls[last + 1] ?? (rows && !article ? controls[last] : undefined);
    // If the control was in a message that still has other content, that message gets the focus, not a button of the
    // next message.
    const isLeft = article?.isConnected && article.childElementCount > 0;
    focusInside(isLeft && !article.contains(next ?? null) ? article : next);
  };
}

/** Directive for users of the keyboard: when the focused row or button is removed, a neighbour gets the focus. The
 *  value is a selector of the elements that may get the focus. Leave out buttons with unwanted effects, because a key
 *  that is still held down would press them. */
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
