/** Takes the focus from the field being typed in, so that the phone's keyboard closes. */
export function hideKeyboard(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
