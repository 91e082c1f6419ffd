/** Returns whether closing the page would lose something, such as unsaved entries or an upload. Raises the event
 *  "beforeunload" to find out, as the browser does before it closes a page. */
export const isPageHeld = (): boolean => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
