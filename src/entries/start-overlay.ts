/** The overlay that covers the page until it can be used. It is part of the page's markup and works before any script
 *  has arrived. */
interface StartOverlay {
  /** None of the page's files is missing so far, and the browser is new enough. */
  isWhole: boolean;
  appLoaded(): void;
  fontsLoaded(): void;
}

export const startOverlay = (globalThis as unknown as { appStarting: StartOverlay }).appStarting;

/** Never resolves on a page without its styles or the settings of its site: the overlay says what to do. Each page
 *  waits for it before all else. */
export const wholePage = (): Promise<void> => (startOverlay.isWhole ? Promise.resolve() : new Promise(() => {}));

/** Texts may change their look later, but shouldn't jump right after they appeared. */
const FONT_PATIENCE = 500;

/** Fetches the file of the font that has the letters of `sample`, before anything is drawn with it. If it can't be had,
 *  the device's own font stands in. */
export function fetchFont(sample: string): void {
  const family = getComputedStyle(document.documentElement).getPropertyValue('--ion-font-family');
  document.fonts.load(`1em ${family}`, sample).catch(() => undefined);
}

/** The first screen is drawn: the browser now loads the fonts that it needs. */
export function reportFonts(): void {
  const waited = new Promise((resolve) => setTimeout(resolve, FONT_PATIENCE));
  void Promise.race([document.fonts.ready, waited]).then(startOverlay.fontsLoaded);
}
