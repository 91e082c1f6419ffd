/** Returns whether the browser runs the page like an application, from the home screen. Google refuses to sign in
 *  there. */
export const isOnHomeScreen = (): boolean => matchMedia('(display-mode: standalone)').matches;
