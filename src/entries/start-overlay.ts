import { untilStartIsOver } from '../shell/helpers/later';
import { stored } from '../shell/storage/keys';

/** Overlay that covers the page until it can be used. It is part of the page's HTML and works before any script has
 *  arrived. */
interface StartOverlay {
  /** True if the browser is new enough and no file that the page needs has failed to load. */
  isWhole: boolean;
  appLoaded(): void;
  fontsLoaded(): void;
}

export const startOverlay = (globalThis as unknown as { appStarting: StartOverlay }).appStarting;

/** Resolves if the page has all files that it needs. Otherwise it stays pending, and the overlay says what to do. Each
 *  page waits for this first. */
export const wholePage = (): Promise<void> => (startOverlay.isWhole ? Promise.resolve() : new Promise(() => {}));

const FONT = '1em "Inter Variable"';

/** Loads the font for digits and for the letters of `sample`. */
export async function fetchFont(sample: string): Promise<void> {
  const { classList, lang } = document.documentElement;
  // On the first visit in a language, the font waits for the first screen, which needs the connection more.
  if (stored.fontLanguage.read() !== lang) {
    classList.add('is-font-late');
    startOverlay.fontsLoaded();
    await untilStartIsOver();
  }
  // Loads the fonts by name. Waiting for `document.fonts.ready` would make the browser lay out the page first.
  const files = await document.fonts.load(FONT, `${sample} 1`).catch(() => []);
  if (files.length) stored.fontLanguage.write(lang);
  classList.remove('is-font-late');
  startOverlay.fontsLoaded();
}
