/** Takes the focus from the field being typed in, so that the phone's keyboard closes. */
export function hideKeyboard(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

/** The user has a keyboard before them. On others it comes with the focus in an entry, and covers half of the page. */
export const hasKeys = (): boolean => matchMedia('(hover: hover) and (pointer: fine)').matches;
