import { focusedControl } from './focused-control';

const openers = new WeakMap<Element, HTMLElement>();

/** Remembers the control that had the focus before a dialog took it. */
export function rememberOpener(dialog: HTMLElement): void {
  const control = focusedControl();
  if (control) openers.set(dialog, control);
}

/** Returns the control that had the focus before the dialog opened. If that control lies in another dialog that has
 *  been closed meanwhile, returns the control that had opened that other dialog. */
export function openerOf(dialog: Element): HTMLElement | undefined {
  const opener = openers.get(dialog);
  const before = opener?.closest('dialog:not([open])');
  return before && before !== dialog ? openerOf(before) : opener;
}
