import { focusedControl } from './focused-control';

const openers = new WeakMap<Element, HTMLElement>();

/** Remembers the control that had the focus before a dialog took it. */
export function rememberOpener(dialog: HTMLElement): void {
  const control = focusedControl();
  if (control) openers.set(dialog, control);
}

/** Returns the control that had the focus before `dialog` opened. If that control is in a dialog that has been closed
 *  since, returns the control that had the focus before that earlier dialog opened. */
export function openerOf(dialog: Element): HTMLElement | undefined {
  const opener = openers.get(dialog);
  const before = opener?.closest('dialog:not([open])');
  return before && before !== dialog ? openerOf(before) : opener;
}
