import openCodec from '@cornerstonejs/codec-libjpeg-turbo-8bit/wasmjs';
import { PNG } from 'pngjs';
import { drawMedical, isMedical } from './medical-picture';
import { readOrientation } from './orientation';
import { type Raster, setUpright, shrink } from './raster';

const LONGEST = 300;
const QUALITY = 75;

const codec = openCodec();

const isJpeg = (bytes: Buffer) => bytes.readUInt16BE(0) === 0xffd8;
const isPng = (bytes: Buffer) => bytes.toString('latin1', 1, 4) === 'PNG';

export async function readJpeg(bytes: Buffer): Promise<Raster> {
  const decoder = new (await codec).JPEGDecoder();
  try {
    decoder.getEncodedBuffer(bytes.length).set(bytes);
    decoder.decode();
    const { width, height, componentCount } = decoder.getFrameInfo();
    const points = decoder.getDecodedBuffer();
    const data =
      componentCount === 3
        ? points.slice()
        : Uint8Array.from({ length: width * height * 3 }, (_, i) => points[Math.floor(i / 3)]!);
    return { width, height, data };
  } finally {
    decoder.delete();
  }
}

export async function writeJpeg({ width, height, data }: Raster): Promise<Buffer> {
  const encoder = new (await codec).JPEGEncoder();
  try {
    encoder.getDecodedBuffer({ width, height, bitsPerSample: 8, componentCount: 3, isSigned: false }).set(data);
    encoder.setQuality(QUALITY);
    encoder.encode();
    return Buffer.from(encoder.getEncodedBuffer());
  } finally {
    encoder.delete();
  }
}

/** What can be seen through is white. */
function readPng(bytes: Buffer): Raster {
  const { width, height, data } = PNG.sync.read(bytes);
  const points = new Uint8Array(width * height * 3);
  for (let index = 0; index < width * height; index++) {
    const opacity = data[index * 4 + 3]! / 255;
    for (let colour = 0; colour < 3; colour++)
      points[index * 3 + colour] = 255 - (255 - data[index * 4 + colour]!) * opacity;
  }
  return { width, height, data: points };
}

/** Nothing for files that are no pictures, whatever their names say. */
async function read(bytes: Buffer): Promise<Raster | undefined> {
  if (bytes.length < 10) return;
  if (isJpeg(bytes)) return readJpeg(bytes);
  if (isPng(bytes)) return readPng(bytes);
  if (isMedical(bytes)) return drawMedical(bytes);
}

interface Pictures {
  /** JPEG, upright */
  small?: Buffer;
  /** of the small one */
  size?: { width: number; height: number };
}

const known = new WeakMap<Buffer, Promise<Pictures>>();

async function draw(bytes: Buffer): Promise<Pictures> {
  // A broken picture is kept as it came, and shows that it is missing.
  const picture = await read(bytes).catch(() => undefined);
  if (!picture) return {};
  const small = setUpright(shrink(picture, LONGEST), isJpeg(bytes) ? readOrientation(bytes) : 1);
  return { small: await writeJpeg(small), size: { width: small.width, height: small.height } };
}

/** The picture in the size of lists; made once for each file. */
export function smallPicture(bytes: Buffer): Promise<Pictures> {
  const drawn = known.get(bytes) ?? draw(bytes);
  known.set(bytes, drawn);
  return drawn;
}

/** A medical picture as browsers can show it. */
export async function shownPicture(bytes: Buffer): Promise<Buffer | undefined> {
  if (!isMedical(bytes)) return bytes;
  const picture = drawMedical(bytes);
  return picture && writeJpeg(picture);
}
