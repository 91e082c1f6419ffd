/** Whether it has a place on the page and isn't in a view that was left. `checkVisibility` would tell the same, in browsers that
 *  are newer than many phones. */
export const isShown = (element: Element): boolean =>
  !element.closest('.view.is-hidden') && element.getClientRects().length > 0;
