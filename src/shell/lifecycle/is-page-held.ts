/** Something that was typed or spoken would end with the page, or a file is on its way: whatever would have the browser ask
 *  before it leaves. */
export const isPageHeld = (): boolean => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
