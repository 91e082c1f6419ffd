/** Takes the focus from the field being typed in, so that the phone's keyboard closes. */
export function hideKeyboard(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

/** The user has a keyboard before them. On others it comes with the focus in an entry, and covers half of the page. */
export const hasKeys = (): boolean => matchMedia('(hover: hover) and (pointer: fine)').matches;

/** Where people write messages Enter sends them, as in other messengers, if there are keys. A phone's return key makes a new
 *  line, and so does Enter with Shift. */
export const isEnterToSend = ({ isComposing, keyCode, shiftKey }: KeyboardEvent): boolean =>
  // Enter also ends a word that a keyboard composes. Safari tells of it after that word, and only by the code.
  hasKeys() && !shiftKey && !isComposing && keyCode !== 229;
