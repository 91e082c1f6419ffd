/** Parameter for the sign-in page in a window that was opened only for a sign-in. */
export const CLOSES = 'closes=true';

/** Closes a window that was opened only for a sign-in. The page that has waited for it then shows itself again. Returns
 *  false if the window stays open. */
export function closeSignInWindow(): boolean {
  if (!location.search.includes(CLOSES)) return false;
  window.close();
  return window.closed;
}
