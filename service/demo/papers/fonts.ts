import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

/** They have Cyrillic letters, which no PDF reader brings along, and are there on machines without any fonts. */
export const fontFile = (weight: 'Regular' | 'Bold' | 'Italic'): string =>
  createRequire(import.meta.url).resolve(`pdfjs-dist/standard_fonts/LiberationSans-${weight}.ttf`);

export const [regular, bold] = [readFileSync(fontFile('Regular')), readFileSync(fontFile('Bold'))];
