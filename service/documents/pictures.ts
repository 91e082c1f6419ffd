import sharp, { type Sharp } from 'sharp';
import { besideRequests } from './beside-requests';
import { isMedical, sizeOfMedical } from './medical-picture';

export interface Size {
  width: number;
  height: number;
}

const LONGEST = 300;
const QUALITY = 80;
/** points; the largest cameras of phones take 200 million */
const MOST_POINTS = 210_000_000;
/** seconds */
const MOST_TIME = 20;

// A drawing may name other files, and hold a script.
sharp.block({ operation: ['VipsForeignLoadSvg'] });

/** What is missing at the end of a damaged picture stays grey, as in browsers. */
const openPicture = (bytes: Buffer): Sharp =>
  sharp(bytes, { autoOrient: true, failOn: 'none', limitInputPixels: MOST_POINTS }).timeout({ seconds: MOST_TIME });

async function open(bytes: Buffer): Promise<Sharp> {
  if (!isMedical(bytes)) return openPicture(bytes);
  const { data, width, height } = await besideRequests('drawMedical', bytes);
  return sharp(data, { raw: { width, height, channels: 4 } });
}

/** As JPEG, which knows no opacity: what can be seen through is white. Nothing for files that can't be drawn, whatever their
 *  names say. */
const draw = (bytes: Buffer, change = (picture: Sharp) => picture): Promise<Buffer | undefined> =>
  open(bytes)
    .then((picture) => change(picture).flatten({ background: 'white' }).jpeg({ quality: QUALITY }).toBuffer())
    .catch(() => undefined);

const known = new WeakMap<Buffer, Promise<Buffer | undefined>>();

/** The picture in the size of lists; made once for each file. */
export function smallPicture(bytes: Buffer): Promise<Buffer | undefined> {
  const size = { width: LONGEST, height: LONGEST, fit: 'inside', withoutEnlargement: true } as const;
  const drawn = known.get(bytes) ?? draw(bytes, (picture) => picture.resize(size));
  known.set(bytes, drawn);
  return drawn;
}

/** A medical picture as browsers can show it. */
export const shownPicture = (bytes: Buffer): Promise<Buffer | undefined> => draw(bytes);

/** How large the small picture will be. Reads the head of the file alone. */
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

/** How large the small picture of one of this size is. */
export function fitSmall({ width, height }: Size): Size {
  const scale = Math.min(1, LONGEST / Math.max(width, height));
  const fit = (length: number) => Math.max(1, Math.round(length * scale));
  return { width: fit(width), height: fit(height) };
}
