import type { Directive } from 'vue';
import { isFocusFree } from './focused-control';

const CONTROLS = 'button:not(:disabled), a[href], .ion-focusable';

/** Some controls have the real button inside. What is none takes the focus only when it is led there. */
function focusInside(control?: HTMLElement): void {
  const element = control?.shadowRoot?.querySelector<HTMLElement>('button, a') ?? control;
  if (element && element.tabIndex < 0) element.tabIndex = -1;
  element?.focus({ preventScroll: true });
}

/** Remembers where a control stands that may go. Answers how to bring the focus on then: to what has come in its place, else
 *  to what follows. What stood before is done with, and Enter would press it again: only among `rows` it is the next best. */
export function neighboursOf(control: Element, place: Element, rows?: string): () => void {
  const find = () => [...place.querySelectorAll<HTMLElement>(rows ?? CONTROLS)];
  const isBefore = (other: Node) => control.compareDocumentPosition(other) === Node.DOCUMENT_POSITION_PRECEDING;
  const before = new Set(find().filter(isBefore));
  const article = control.closest('article');
  return () => {
    const controls = find();
    const last = controls.findLastIndex((one) => before.has(one));
    const next = controls[last + 1] ?? (rows && !article ? controls[last] : undefined);
    // What is left of a message is nearer than the buttons of the next one.
    const isLeft = article?.isConnected && article.childElementCount > 0;
    focusInside(isLeft && !article.contains(next ?? null) ? article : next);
  };
}

/** A row or button that goes takes the focus with it. For whoever uses the keyboard it goes on beside it. The value is a
 *  selector for those that may have it: a key that is held down presses again. */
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
      // What has come in the place of the old control may want the focus itself.
      setTimeout(() => isFocusFree() && goOn());
    }).observe(list, { childList: true, subtree: true });
  },
};
