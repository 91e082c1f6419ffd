/** In the address of a sign-in page whose window was opened for the sign-in alone. */
export const CLOSES = 'closes=true';

/** Another page has waited for this sign-in, and shows itself again. Answers false where the browser keeps the window. */
export function closeSignInWindow(): boolean {
  if (!location.search.includes(CLOSES)) return false;
  window.close();
  return window.closed;
}
