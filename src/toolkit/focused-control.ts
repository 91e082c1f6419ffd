/** Returns the control that has the focus. Looks into shadow trees as well: only the inner control can take the focus
 *  back later, not the element around it. */
export function focusedControl(): HTMLElement | undefined {
  let element = document.activeElement;
  while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
  return element instanceof HTMLElement && element !== document.body ? element : undefined;
}

/** Returns whether a view or dialog that opens may take the focus. True if nothing has the focus, if a whole view has
 *  it, or if it is on a control out of reach, such as a tab beneath the view. False while the user is busy with a
 *  control. */
export const isFocusFree = (): boolean =>
  document.activeElement?.matches('body, .view, .view.is-left *, .tab-strip.is-covered *, [inert] *') ?? true;
