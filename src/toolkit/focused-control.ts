/** Returns the control that has the focus. Looks into shadow trees as well: only the inner control can take the focus
 *  back later, not the element around it. */
export function focusedControl(): HTMLElement | undefined {
  let element = document.activeElement;
  while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
  return element instanceof HTMLElement && element !== document.body ? element : undefined;
}

/** Returns false while the focus is on a control that the user can reach. Code mustn't take the focus away then. */
export const isFocusFree = (): boolean =>
  document.activeElement?.matches('body, .view, .view.is-left *, .tab-strip.is-covered *, [inert] *') ?? true;
