import sharp, { type Sharp } from 'sharp';
import { besideRequests } from './beside-requests';
import { isMedical, sizeOfMedical } from './medical-picture';

export interface Size {
  width: number;
  height: number;
}

const LONGEST = 300;
const QUALITY = 80;
/** Largest picture that is opened, in pixels. Phone cameras take up to 200 million. */
const MOST_POINTS = 210_000_000;
/** Time-out in seconds for the work on one picture. */
const MOST_TIME = 20;

// SVG files are refused, because they can load other files and contain scripts.
sharp.block({ operation: ['VipsForeignLoadSvg'] });

/** Opens a picture. If it is damaged, the missing part at its end stays grey, as in browsers. */
const openPicture = (bytes: Buffer): Sharp =>
  sharp(bytes, { autoOrient: true, failOn: 'none', limitInputPixels: MOST_POINTS }).timeout({ seconds: MOST_TIME });

async function open(bytes: Buffer): Promise<Sharp> {
  if (!isMedical(bytes)) return openPicture(bytes);
  const { data, width, height } = await besideRequests('drawMedical', bytes);
  return sharp(data, { raw: { width, height, channels: 4 } });
}

/** Draws a file as JPEG, with white in place of transparency. Resolves with `undefined` if the file's content is no
 *  picture that can be drawn. */
const draw = (bytes: Buffer, change = (picture: Sharp) => picture): Promise<Buffer | undefined> =>
  open(bytes)
    .then((picture) => change(picture).flatten({ background: 'white' }).jpeg({ quality: QUALITY }).toBuffer())
    .catch(() => undefined);

const known = new WeakMap<Buffer, Promise<Buffer | undefined>>();

/** Returns the preview of a picture for lists. It is drawn only once for each file. */
export function smallPicture(bytes: Buffer): Promise<Buffer | undefined> {
  const size = { width: LONGEST, height: LONGEST, fit: 'inside', withoutEnlargement: true } as const;
  const drawn = known.get(bytes) ?? draw(bytes, (picture) => picture.resize(size));
  known.set(bytes, drawn);
  return drawn;
}

/** Returns a medical picture as JPEG, which browsers can show. */
export const shownPicture = (bytes: Buffer): Promise<Buffer | undefined> => draw(bytes);

/** Returns the size that the preview will have. Only the header of the file is read. */
export async function smallSize(bytes: Buffer): Promise<Size | undefined> {
  const readHead = () =>
    openPicture(bytes)
      .metadata()
      .then(
        ({ autoOrient }) => autoOrient,
        () => undefined,
      );
  const size = isMedical(bytes) ? sizeOfMedical(bytes) : await readHead();
  return size && fitSmall(size);
}

/** Returns the size of the preview for a picture of this size. */
export function fitSmall({ width, height }: Size): Size {
  const scale = Math.min(1, LONGEST / Math.max(width, height));
  const fit = (length: number) => Math.max(1, Math.round(length * scale));
  return { width: fit(width), height: fit(height) };
}
