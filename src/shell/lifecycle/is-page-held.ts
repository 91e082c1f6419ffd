/** Returns whether closing the page would lose something. Listeners of "beforeunload" then cancel the event. */
export const isPageHeld = (): boolean => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
