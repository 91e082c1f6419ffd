import { untilStartIsOver } from '../shell/helpers/later';
import { stored } from '../shell/storage/keys';

/** The overlay that covers the page until it can be used. It is part of the page's markup and works before any script
 *  has arrived. */
interface StartOverlay {
  /** None of the files that the page needs is missing so far, and the browser is new enough. */
  isWhole: boolean;
  appLoaded(): void;
  fontsLoaded(): void;
}

export const startOverlay = (globalThis as unknown as { appStarting: StartOverlay }).appStarting;

/** Never resolves on a page without its styles or the settings of its site: the overlay says what to do. Each page
 *  waits for it before all else. */
export const wholePage = (): Promise<void> => (startOverlay.isWhole ? Promise.resolve() : new Promise(() => {}));

const FONT = '1em "Inter Variable"';

/** The files of the font that have the letters of `sample`, and digits. On a first visit they come after the first screen,
 *  which has a better use for the line: until then a font of the device stands in, also when they can't be had. */
export async function fetchFont(sample: string): Promise<void> {
  const { classList, lang } = document.documentElement;
  if (stored.fontLanguage.read() !== lang) {
    classList.add('is-font-late');
    startOverlay.fontsLoaded();
    await untilStartIsOver();
  }
  // `document.fonts.ready` would say it as well, but has the browser lay out the page first.
  const files = await document.fonts.load(FONT, `${sample} 1`).catch(() => []);
  if (files.length) stored.fontLanguage.write(lang);
  classList.remove('is-font-late');
  startOverlay.fontsLoaded();
}
