/** Listener for "beforeunload" that makes the browser ask before it closes the page. The browser shows its own text. */
export function askToStay(event: Event): void {
  event.preventDefault();
}
