import type { Directive } from 'vue';
import { isFocusFree } from './focused-control';

const CONTROLS = 'button:not(:disabled), a[href], .ion-focusable';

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
      // Some controls have the real button inside.
      (next?.shadowRoot?.querySelector<HTMLElement>('button, a') ?? next)?.focus();
    }).observe(list, { childList: true, subtree: true });
  },
};
