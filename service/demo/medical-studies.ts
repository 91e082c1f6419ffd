import sharp from 'sharp';
import { medicalFile } from './medical-file';

const SIZE = 160;
const SLICES = 16;
/** Density of air in Hounsfield units. It is subtracted from all densities, because the demo's files can't store
 *  negative ones. */
const AIR = -1024;

/** Ellipsoids that form a head. Their centres and half-axes are fractions of the scan. Where ellipsoids overlap, the
 *  last one counts. */
const parts: [density: number, x: number, y: number, z: number, width: number, height: number, depth: number][] = [
  [20, 0.5, 0.5, 0.35, 0.4, 0.47, 0.75],
  [1100, 0.5, 0.5, 0.35, 0.375, 0.445, 0.72],
  [32, 0.5, 0.5, 0.35, 0.345, 0.415, 0.68],
  [26, 0.36, 0.5, 0.4, 0.16, 0.32, 0.5],
  [26, 0.64, 0.5, 0.4, 0.16, 0.32, 0.5],
  [6, 0.44, 0.46, 0.5, 0.035, 0.14, 0.25],
  [6, 0.56, 0.46, 0.5, 0.035, 0.14, 0.25],
  [62, 0.66, 0.6, 0.55, 0.045, 0.035, 0.12],
];

function density(x: number, y: number, z: number): number {
  let found = AIR;
  for (const [value, left, top, level, width, height, depth] of parts)
    if (((x - left) / width) ** 2 + ((y - top) / height) ** 2 + ((z - level) / depth) ** 2 <= 1) found = value;
  return found;
}

/** The two series of the scan. Both contain the same measurements. In the first, brightness and contrast suit the
 *  brain, in the second the bones. */
const series = [
  { folder: 'CT head', number: 1, window: { centre: 40, width: 100 } },
  { folder: 'CT head, bones', number: 3, window: { centre: 400, width: 1800 } },
];

/** Returns pictures of a head in slices, from bottom to top, with their file names. */
export const headScan = (): [name: string, file: Buffer][] => series.flatMap(slicesOf);

function slicesOf({ folder, number: ofSeries, window }: (typeof series)[number]): [name: string, file: Buffer][] {
  return Array.from({ length: SLICES }, (_, slice) => {
    const points = Uint16Array.from({ length: SIZE * SIZE }, (_, index) => {
      const [x, y] = [(index % SIZE) / SIZE, Math.floor(index / SIZE) / SIZE];
      // Adds noise, as in any real picture. It isn't random, so that the picture is the same every time.
      const grain = ((index * 7919 + slice * 104_729) % 13) - 6;
      return Math.max(0, density(x, y, slice / SLICES) - AIR + grain);
    });
    const number = slice + 1;
    const file = medicalFile(ofSeries, {
      width: SIZE,
      height: SIZE,
      points,
      number,
      modality: 'CT',
      description: folder,
      spacing: 1.5,
      distance: 8,
      intercept: AIR,
      window,
    });
    return [`${folder}/slice-${String(number).padStart(2, '0')}.dcm`, file];
  });
}

/** Converts a photographed X-ray into the file that the X-ray machine would have sent. */
export async function xRay(photograph: Buffer): Promise<Buffer> {
  const { data, info } = await sharp(photograph).greyscale().raw().toBuffer({ resolveWithObject: true });
  const { width, height } = info;
  const points = Uint16Array.from(data, (light) => light * 16);
  return medicalFile(2, {
    width,
    height,
    points,
    number: 1,
    modality: 'DX',
    description: 'Knee, right side',
    spacing: 0.4,
    window: { centre: 2048, width: 4096 },
  });
}
