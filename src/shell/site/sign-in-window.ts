/** Parameter in the address of the sign-in page. It marks a window that was opened only for a sign-in. */
export const CLOSES = 'closes=true';

/** Closes this window if it was opened only for a sign-in. The page that has opened it then becomes visible again.
 *  Returns false if the window stays open. */
export function closeSignInWindow(): boolean {
  if (!location.search.includes(CLOSES)) return false;
  window.close();
  return window.closed;
}
