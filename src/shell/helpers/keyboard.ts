/** Removes the focus from the input, so that the phone's keyboard closes. */
export function hideKeyboard(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

/** Returns whether the user probably has a real keyboard. Browsers don't tell this, so the function checks for a mouse
 *  or touchpad, which usually comes with a keyboard. On other devices a keyboard opens on the screen when an input gets
 *  the focus, and covers half of the page. */
export const hasKeys = (): boolean => matchMedia('(hover: hover) and (pointer: fine)').matches;

/** Returns whether a press of Enter sends the message. Callers must have checked that the key is Enter. */
export const isEnterToSend = ({ isComposing, keyCode, shiftKey }: KeyboardEvent): boolean =>
  // While a keyboard composes a word (IME), Enter only ends that word. Safari raises this event after the composition
  // has ended, with key code 229.
  hasKeys() && !shiftKey && !isComposing && keyCode !== 229;
