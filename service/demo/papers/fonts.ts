import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

/** Returns the path of a font with Cyrillic letters. PDF readers have no such font of their own, and this machine may
 *  have no fonts at all. */
export const fontFile = (weight: 'Regular' | 'Bold' | 'Italic'): string =>
  createRequire(import.meta.url).resolve(`pdfjs-dist/standard_fonts/LiberationSans-${weight}.ttf`);

export const [regular, bold] = [readFileSync(fontFile('Regular')), readFileSync(fontFile('Bold'))];
