/** Whether it has a place on the page and no other view lies above its own. `checkVisibility` would tell the same, in browsers
 *  that are newer than many phones. */
export const isShown = (element: Element): boolean =>
  getComputedStyle(element).visibility === 'visible' && element.getClientRects().length > 0;
