/** The control that has the focus, also one inside another's shadow tree: the outer element couldn't take it back. */
export function focusedControl(): HTMLElement | undefined {
  let element = document.activeElement;
  while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
  return element instanceof HTMLElement && element !== document.body ? element : undefined;
}

/** Whoever opens something may take the focus: it is nowhere, on a whole view, or still in what the user has left, such as the
 *  tabs that a view covers. Else they are at work, or in a window above. */
export const isFocusFree = (): boolean =>
  document.activeElement?.matches('body, .view, .view.is-left *, .tab-strip.is-covered *, [inert] *') ?? true;
