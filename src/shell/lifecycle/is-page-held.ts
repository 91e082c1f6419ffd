/** Returns whether closing the page would lose something, such as unsaved entries or an upload. Asks the listeners of
 *  "beforeunload", as the browser does. */
export const isPageHeld = (): boolean => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
