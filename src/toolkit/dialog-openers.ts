import { focusedControl } from './focused-control';

const openers = new WeakMap<Element, HTMLElement>();

/** Remembers where the focus was before a dialog took it. */
export function rememberOpener(dialog: HTMLElement): void {
  const control = focusedControl();
  if (control) openers.set(dialog, control);
}

/** A dialog often follows the answer to another one. The way back then leads past the closed one. */
export function openerOf(dialog: Element): HTMLElement | undefined {
  const opener = openers.get(dialog);
  const before = opener?.closest('dialog:not([open])');
  return before && before !== dialog ? openerOf(before) : opener;
}
