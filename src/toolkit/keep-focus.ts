import type { Directive } from 'vue';
import { isFocusFree } from './focused-control';

const CONTROLS = 'button:not(:disabled), a[href], .ion-focusable';

/** Some controls have the real button inside. What is none takes the focus only when it is led there. */
function focusInside(control?: HTMLElement): void {
  const element = control?.shadowRoot?.querySelector<HTMLElement>('button, a') ?? control;
  if (element && element.tabIndex < 0) element.tabIndex = -1;
  element?.focus({ preventScroll: true });
}

/** Remembers what stands before a control that may go unseen. Answers how to bring the focus on then: to what follows there by
 *  that time, else to what stood before. */
export function neighboursOf(control: Element, place: Element): () => void {
  const find = () => [...place.querySelectorAll<HTMLElement>(CONTROLS)];
  const isBefore = (other: Node) => control.compareDocumentPosition(other) === Node.DOCUMENT_POSITION_PRECEDING;
  const before = new Set(find().filter(isBefore));
  return () => {
    const controls = find();
    const last = controls.findLastIndex((one) => before.has(one));
    focusInside(controls[last + 1] ?? controls[last]);
  };
}

/** A row or button that goes takes the focus with it. For whoever uses the keyboard it goes on at what follows there, else
 *  at what stood before. The value is a selector for those that may have it: a key that is held down presses again. */
export const vKeepsFocus: Directive<HTMLElement, string | undefined> = {
  mounted(list, { value = CONTROLS }) {
    let focused: Node | undefined;
    list.addEventListener('focusin', ({ target }) => {
      focused = target as Node;
    });
    new MutationObserver((changes) => {
      const loss = changes.find(({ removedNodes }) => [...removedNodes].some((node) => node.contains(focused ?? null)));
      if (!loss || !isFocusFree() || focused?.isConnected) return;
      focused = undefined;
      const place = loss.nextSibling ?? loss.target;
      const controls = [...list.querySelectorAll<HTMLElement>(value)];
      const isNext = (control: Node) =>
        place.contains(control) || place.compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING;
      const next = controls.find(isNext) ?? controls.at(-1);
      // What has come in the place of the old control may want the focus itself.
      setTimeout(() => isFocusFree() && focusInside(next));
    }).observe(list, { childList: true, subtree: true });
  },
};
