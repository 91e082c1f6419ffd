import { focusedControl } from './focused-control';

const openers = new WeakMap<Element, HTMLElement>();

/** Remembers the control that had the focus before a dialog took it. */
export function rememberOpener(dialog: HTMLElement): void {
  const control = focusedControl();
  if (control) openers.set(dialog, control);
}

/** Returns the control that had the focus before `dialog` opened. */
export function openerOf(dialog: Element): HTMLElement | undefined {
  const opener = openers.get(dialog);
  // A control in a closed dialog can't take the focus. The opener of that dialog is returned instead.
  const before = opener?.closest('dialog:not([open])');
  return before && before !== dialog ? openerOf(before) : opener;
}
