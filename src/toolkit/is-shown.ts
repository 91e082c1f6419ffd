/** Returns whether an element takes up room on the page and isn't in a hidden view. `checkVisibility` would do the
 *  same, but browsers of many phones lack it. */
export const isShown = (element: Element): boolean =>
  !element.closest('.view.is-hidden') && element.getClientRects().length > 0;
