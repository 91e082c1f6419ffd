import sharp, { type OverlayOptions, type Sharp } from 'sharp';
import { fontFile } from './fonts';

interface Words {
  /** text that may contain tags such as `<b>`; texts from records must go through `escaped` first */
  markup: string;
  left: number;
  top: number;
  width?: number;
  size?: number;
  color?: string;
}

export interface Sheet {
  /** size of the picture */
  width: number;
  height: number;
  paper: string;
  desk: string;
  /** degrees by which the paper is turned */
  slant: number;
  /** texts with their positions, measured from the upper left corner of the paper */
  content: Words[];
}

const MARGIN = 36;

export const escaped = (words: string) => words.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/** Returns an uncompressed picture. Compression would waste time, because the next drawing step reads the picture
 *  again. */
const ready = (picture: Sharp) => picture.png({ compressionLevel: 0 }).toBuffer({ resolveWithObject: true });

const draw = (markup: string, size: number, more?: object) =>
  ready(sharp({ text: { text: markup, font: `Liberation Sans ${size}`, dpi: 72, rgba: true, ...more } }));

/** Resolves when texts can be drawn with the fonts' names. The drawing library knows a font by its name only after it
 *  has loaded the font's file, so `findFonts` first draws a point with each file. */
let fonts: Promise<unknown> | undefined;
const findFonts = () =>
  Promise.all((['Regular', 'Bold', 'Italic'] as const).map((weight) => draw('.', 10, { fontfile: fontFile(weight) })));

async function write({ markup, left, top, width, size = 21, color = '#222' }: Words): Promise<OverlayOptions> {
  fonts ??= findFonts();
  await fonts;
  const look = { width, spacing: Math.round(size / 3) };
  const { data } = await draw(`<span foreground="${color}">${markup}</span>`, size, look);
  return { input: data, left, top };
}

const plain = (width: number, height: number, background: string) =>
  sharp({ create: { width, height, channels: 3, background } });

/** Draws a sheet of paper on a desk, as if photographed with a phone. */
export async function photograph({ width, height, paper, desk, slant, content }: Sheet): Promise<Buffer> {
  const words = await Promise.all(content.map(write));
  const written = await ready(plain(width - 2 * MARGIN, height - 2 * MARGIN, paper).composite(words));
  const sheet = await ready(sharp(written.data).ensureAlpha().rotate(slant, { background: '#0000' }));
  const shadow = await ready(sharp(sheet.data).linear([0, 0, 0, 0.5], [0, 0, 0, 0]).blur(9));
  const left = Math.round((width - sheet.info.width) / 2);
  const top = Math.round((height - sheet.info.height) / 2);
  return plain(width, height, desk)
    .composite([
      { input: shadow.data, left: left + 4, top: top + 8 },
      { input: sheet.data, left, top },
    ])
    .jpeg({ quality: 80 })
    .toBuffer();
}
