/** The overlay that covers the page until it can be used. It is part of the page's markup and works before any script
 *  has arrived. */
interface StartOverlay {
  appLoaded(): void;
  fontsLoaded(): void;
}

export const startOverlay = (globalThis as unknown as { appStarting: StartOverlay }).appStarting;

/** Texts may change their look later, but shouldn't jump right after they appeared. */
const FONT_PATIENCE = 500;

/** The first screen is drawn: the browser now loads the fonts that it needs. */
export function reportFonts(): void {
  const waited = new Promise((resolve) => setTimeout(resolve, FONT_PATIENCE));
  void Promise.race([document.fonts.ready, waited]).then(startOverlay.fontsLoaded);
}
