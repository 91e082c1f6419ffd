import sharp, { type OverlayOptions, type Sharp } from 'sharp';
import { fontFile } from './fonts';

interface Words {
  /** may hold markup, such as `<b>`; what isn't ours goes through `escaped` */
  markup: string;
  left: number;
  top: number;
  width?: number;
  size?: number;
  color?: string;
}

export interface Sheet {
  /** of the picture */
  width: number;
  height: number;
  paper: string;
  desk: string;
  /** degrees by which the camera was held aslant */
  slant: number;
  /** on the paper, from its upper left */
  content: Words[];
}

const MARGIN = 36;

export const escaped = (words: string) => words.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/** Only on its way to the next step. */
const ready = (picture: Sharp) => picture.png({ compressionLevel: 0 }).toBuffer({ resolveWithObject: true });

const draw = (markup: string, size: number, more?: object) =>
  ready(sharp({ text: { text: markup, font: `Liberation Sans ${size}`, dpi: 72, rgba: true, ...more } }));

/** Once a text was drawn with a font's file, all others find that font by its name. */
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

/** A sheet of paper on a desk, as phones photograph it. */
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
