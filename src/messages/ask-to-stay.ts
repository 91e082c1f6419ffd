/** For "beforeunload", while something would be lost with the page. The browser has words of its own for it. */
export function askToStay(event: Event): void {
  event.preventDefault();
}
