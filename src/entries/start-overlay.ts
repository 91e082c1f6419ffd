/** The overlay that covers the page until it can be used. It is part of the page's markup and works before any script
 *  has arrived. */
interface StartOverlay {
  appLoaded(): void;
  fontsLoaded(): void;
}

export const startOverlay = (globalThis as unknown as { appStarting: StartOverlay }).appStarting;

/** Texts may change their look later, but shouldn't jump right after they appeared. */
const FONT_PATIENCE = 500;

/** Fetches the file of the font that has the letters of `sample`, before anything is drawn with it. */
export function fetchFont(sample: string): void {
  const family = getComputedStyle(document.documentElement).getPropertyValue('--ion-font-family');
  void document.fonts.load(`1em ${family}`, sample);
}

/** The first screen is drawn: the browser now loads the fonts that it needs. */
export function reportFonts(): void {
  const waited = new Promise((resolve) => setTimeout(resolve, FONT_PATIENCE));
  void Promise.race([document.fonts.ready, waited]).then(startOverlay.fontsLoaded);
}
