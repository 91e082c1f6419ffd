/** Returns the control that has the focus, also one in a shadow tree, because its outer element couldn't take the focus
 *  back. */
export function focusedControl(): HTMLElement | undefined {
  let element = document.activeElement;
  while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
  return element instanceof HTMLElement && element !== document.body ? element : undefined;
}

/** Returns whether something that opens may take the focus. True if nothing has it, a whole view has it, or a control
 *  that is out of reach by now, such as a tab beneath the view. False while the user is busy with a control. */
export const isFocusFree = (): boolean =>
  document.activeElement?.matches('body, .view, .view.is-left *, .tab-strip.is-covered *, [inert] *') ?? true;
