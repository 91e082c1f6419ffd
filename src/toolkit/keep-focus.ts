import type { Directive } from 'vue';
import { isFocusFree } from './focused-control';

const CONTROLS = 'button:not(:disabled), a[href], .ion-focusable';

/** Some controls have the real button inside. What is none takes the focus only when it is led there. */
function focusInside(control?: HTMLElement): void {
  const element = control?.shadowRoot?.querySelector<HTMLElement>('button, a') ?? control;
  if (element && element.tabIndex < 0) element.tabIndex = -1;
  element?.focus({ preventScroll: true });
}

/** Where the focus goes on when a control has gone meanwhile: at what followed it, else at what stood before. Answers how to
 *  bring it there. */
export function neighboursOf(control: Element, place: Element): () => void {
  const controls = [...place.querySelectorAll<HTMLElement>(CONTROLS)];
  const next = controls.findIndex(
    (other) => control.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING && !control.contains(other),
  );
  const split = next < 0 ? controls.length : next;
  const nearest = [...controls.slice(split), ...controls.slice(0, split).reverse()];
  return () => focusInside(nearest.find(({ isConnected }) => isConnected));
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
