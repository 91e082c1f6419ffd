/*
 * Builds small DICOM ultrasound files in memory, one for each way of storing points. An entry of
 * `medicalPictures` chooses the size, the colour model and the raw points; `medicalPicture`
 * describes them with tagged values, and `dicomFile` wraps the result. `halves` and `table`
 * produce points and 16-bit words, and `jpegInPieces` packs a compressed photograph. The entries
 * are functions, so a picture is built only when it is asked for.
 */
import { deflateRawSync } from 'node:zlib';
import { dicomFile, PLAIN_LITTLE_ENDIAN, type Values, write } from '../../service/demo/medical-file';

interface Facts {
  width: number;
  height: number;
  colours: 'MONOCHROME2' | 'RGB' | 'YBR_FULL' | 'YBR_FULL_422' | 'PALETTE COLOR';
  /** bits of each value */
  bits: number;
  /**
   * Further tagged values, written just before the points. DICOM wants ascending tags, so they
   * must lie after 0x28, 0x103, as the palette's tags do.
   */
  more?: Values;
  /**
   * Transfer syntax, plain little endian if absent. With `JPEG`, the points must already be packed
   * into items.
   */
  packing?: string;
}

const ULTRASOUND = '1.2.840.10008.5.1.4.1.1.6.1';
const DEFLATED = '1.2.840.10008.1.2.1.99';
const JPEG = '1.2.840.10008.1.2.4.50';

/**
 * The points must match the facts, as nothing checks them here: 32 by 16 points of one bit need 4
 * bytes a row, 64 in all.
 */
function medicalPicture({ width, height, colours, bits, more = [], packing }: Facts, points: Buffer): Buffer {
  const isColour = ['RGB', 'YBR_FULL', 'YBR_FULL_422'].includes(colours);
  // DICOM values have an even length, so a caller with 33 by 15 points of three bytes, 1485 in
  // all, appends a zero.
  const content = write([
    [0x08, 0x16, 'UI', ULTRASOUND],
    [0x08, 0x18, 'UI', '1.2.3'],
    [0x08, 0x60, 'CS', 'US'],
    [0x28, 0x02, 'US', isColour ? 3 : 1],
    [0x28, 0x04, 'CS', colours],
    ...(isColour ? ([[0x28, 0x06, 'US', 0]] as Values) : []),
    [0x28, 0x10, 'US', height],
    [0x28, 0x11, 'US', width],
    [0x28, 0x100, 'US', bits],
    [0x28, 0x101, 'US', bits],
    [0x28, 0x102, 'US', bits - 1],
    [0x28, 0x103, 'US', 0],
    ...more,
    [0x7fe0, 0x10, bits > 8 ? 'OW' : 'OB', points],
  ]);
  // The deflated syntax compresses the data set as a raw stream without a zlib header, so this
  // happens before `dicomFile` adds its part.
  return dicomFile(
    ULTRASOUND,
    '1.2.3',
    packing ?? PLAIN_LITTLE_ENDIAN,
    packing === DEFLATED ? deflateRawSync(content) : content,
  );
}

/** Returns the values of a picture whose left half has one colour and whose right half another. */
const halves = (width: number, height: number, left: number[], right: number[]): number[] =>
  Array.from({ length: width * height }, (_, index) => (index % width < width / 2 ? left : right)).flat();

const table = (...values: number[]) => Buffer.from(Uint16Array.from(values).buffer);

function jpegInPieces(jpeg: Buffer): Buffer {
  const item = (bytes: Buffer) => {
    const head = Buffer.from([0xfe, 0xff, 0x00, 0xe0, 0, 0, 0, 0]);
    head.writeUInt32LE(bytes.length, 4);
    return Buffer.concat([head, bytes]);
  };
  // Halving this way keeps the first piece even: 1003 bytes give 250 * 2 = 500, and the remaining
  // 503 are padded to 504. The empty item before the pieces stands for the offset table.
  const middle = Math.floor(jpeg.length / 4) * 2;
  const rest = jpeg.subarray(middle);
  return Buffer.concat([
    item(Buffer.alloc(0)),
    item(jpeg.subarray(0, middle)),
    item(rest.length % 2 ? Buffer.concat([rest, Buffer.alloc(1)]) : rest),
    Buffer.from([0xfe, 0xff, 0xdd, 0xe0, 0, 0, 0, 0]),
  ]);
}

/** Medical pictures in the formats of many machines. Their left half is red and their right half blue, or white and
 *  black if they have no colours. */
export const medicalPictures = {
  'colours as brightness and two differences': () => {
    // Two neighbouring points share their colour differences, so four bytes (two of brightness,
    // then the two differences) cover two columns. That is why 16 groups fill a row of 32 points.
    const [red, blue] = [
      [76, 76, 85, 255],
      [29, 29, 255, 107],
    ];
    return medicalPicture(
      { width: 32, height: 16, colours: 'YBR_FULL_422', bits: 8 },
      Buffer.from(halves(16, 16, red, blue)),
    );
  },
  'an odd number of points, each as brightness and two differences': () =>
    medicalPicture(
      { width: 33, height: 15, colours: 'YBR_FULL', bits: 8 },
      Buffer.from([...halves(33, 15, [76, 85, 255], [29, 255, 107]), 0]),
    ),
  'an odd number of columns': () =>
    medicalPicture(
      { width: 33, height: 15, colours: 'RGB', bits: 8 },
      Buffer.from([...halves(33, 15, [255, 0, 0], [0, 0, 255]), 0]),
    ),
  'one bit a point': () =>
    medicalPicture({ width: 32, height: 16, colours: 'MONOCHROME2', bits: 1 }, Buffer.from(halves(4, 16, [255], [0]))),
  'a palette': () => {
    // Each descriptor says 2 entries, first index 0, 16 bits an entry. Index 1 is then full red
    // without blue, and index 0 full blue without red, so the left half uses 1.
    const more: Values = [
      ...[0x1101, 0x1102, 0x1103].map((tag): Values[number] => [0x28, tag, 'US', table(2, 0, 16)]),
      [0x28, 0x1201, 'OW', table(0, 0xffff)],
      [0x28, 0x1202, 'OW', table(0, 0)],
      [0x28, 0x1203, 'OW', table(0xffff, 0)],
    ];
    return medicalPicture(
      { width: 32, height: 16, colours: 'PALETTE COLOR', bits: 8, more },
      Buffer.from(halves(32, 16, [1], [0])),
    );
  },
  'a deflated file': () =>
    medicalPicture(
      { width: 32, height: 16, colours: 'RGB', bits: 8, packing: DEFLATED },
      Buffer.from(halves(32, 16, [255, 0, 0], [0, 0, 255])),
    ),
};

/** Returns a medical file with a photograph that is cut into two pieces. */
export const photographInPieces = (width: number, height: number, jpeg: Buffer): Buffer =>
  medicalPicture({ width, height, colours: 'YBR_FULL_422', bits: 8, packing: JPEG }, jpegInPieces(jpeg));

/** Returns a picture with 16 bits for each colour. That is so rare that nothing here can draw it. */
export const deepColours = (): Buffer =>
  medicalPicture(
    { width: 32, height: 16, colours: 'RGB', bits: 16 },
    table(...halves(32, 16, [0xffff, 0, 0], [0, 0, 0xffff])),
  );
