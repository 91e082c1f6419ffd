/** The browser runs the page like an application of its own. Google refuses to sign in there. */
export const isOnHomeScreen = (): boolean => matchMedia('(display-mode: standalone)').matches;
