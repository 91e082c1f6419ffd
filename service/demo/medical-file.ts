/** A greyscale picture of a medical study. */
export interface Frame {
  width: number;
  height: number;
  /** one value for each pixel, from 0 to 65535 */
  points: Uint16Array;
  modality: 'CT' | 'DX';
  description: string;
  /** number of the picture in its series, from 1 */
  number: number;
  /** `spacing` is the distance between two pixels in millimetres, `distance` that between two pictures of a series */
  spacing: number;
  distance?: number;
  /** number that must be added to a stored value to get the measured value */
  intercept?: number;
  window: { centre: number; width: number };
}

export type Values = [group: number, element: number, type: string, value: string | number | Buffer][];

const ROOT = '1.2.826.0.1.3680043.10.999';
const STORAGE = { CT: '1.2.840.10008.5.1.4.1.1.2', DX: '1.2.840.10008.5.1.4.1.1.1.1' };
export const PLAIN_LITTLE_ENDIAN = '1.2.840.10008.1.2.1';

/** First bytes of a compressed picture. Such a picture is stored in pieces, each with its own length. In place of the
 *  total length, the file contains `UNKNOWN`. */
const FIRST_PIECE = Buffer.from([0xfe, 0xff, 0x00, 0xe0]);
const UNKNOWN = 0xffff_ffff;

/** Returns a value as bytes. Texts of odd length get one more character, because DICOM requires an even length. */
function toBytes(type: string, value: string | number | Buffer): Buffer {
  if (typeof value === 'string')
    return Buffer.from(value.length % 2 ? value + (type === 'UI' ? '\0' : ' ') : value, 'latin1');
  if (typeof value !== 'number') return value;
  const bytes = Buffer.alloc(type === 'UL' ? 4 : 2);
  bytes.writeUIntLE(value, 0, bytes.length);
  return bytes;
}

export function write(values: Values): Buffer {
  return Buffer.concat(
    values.flatMap(([group, element, type, value]) => {
      const bytes = toBytes(type, value);
      const isLong = ['OB', 'OW'].includes(type);
      const isPacked = bytes.subarray(0, 4).equals(FIRST_PIECE);
      const head = Buffer.alloc(isLong ? 12 : 8);
      head.writeUInt16LE(group, 0);
      head.writeUInt16LE(element, 2);
      head.write(type, 4);
      if (isLong) head.writeUInt32LE(isPacked ? UNKNOWN : bytes.length, 8);
      else head.writeUInt16LE(bytes.length, 6);
      return [head, bytes];
    }),
  );
}

/** Returns a complete DICOM file: the header, then `content`. */
export function dicomFile(storage: string, id: string, packing: string, content: Buffer): Buffer {
  const facts = write([
    [2, 0x01, 'OB', Buffer.from([0, 1])],
    [2, 0x02, 'UI', storage],
    [2, 0x03, 'UI', id],
    [2, 0x10, 'UI', packing],
    [2, 0x12, 'UI', ROOT],
  ]);
  return Buffer.concat([Buffer.alloc(128), Buffer.from('DICM'), write([[2, 0, 'UL', facts.length]]), facts, content]);
}

/** Returns an uncompressed DICOM picture, as scanners write it. `study` is the number of one of the demo's studies. */
export function medicalFile(study: number, frame: Frame): Buffer {
  const { width, height, points, modality, description, number, spacing, distance = 0, intercept = 0, window } = frame;
  const id = `${ROOT}.${study}.${number}`;
  const content = write([
    [0x08, 0x16, 'UI', STORAGE[modality]],
    [0x08, 0x18, 'UI', id],
    [0x08, 0x60, 'CS', modality],
    [0x08, 0x1030, 'LO', description],
    [0x10, 0x10, 'PN', 'Jensen^Martha'],
    [0x10, 0x20, 'LO', 'VM-1968'],
    [0x20, 0x0d, 'UI', `${ROOT}.${study}.0.1`],
    [0x20, 0x0e, 'UI', `${ROOT}.${study}.0.2`],
    [0x20, 0x13, 'IS', String(number)],
    [0x20, 0x32, 'DS', `0\\0\\${(number - 1) * distance}`],
    [0x20, 0x37, 'DS', '1\\0\\0\\0\\1\\0'],
    [0x20, 0x52, 'UI', `${ROOT}.${study}.0.3`],
    [0x28, 0x02, 'US', 1],
    [0x28, 0x04, 'CS', 'MONOCHROME2'],
    [0x28, 0x10, 'US', height],
    [0x28, 0x11, 'US', width],
    [0x28, 0x30, 'DS', `${spacing}\\${spacing}`],
    [0x28, 0x100, 'US', 16],
    [0x28, 0x101, 'US', 16],
    [0x28, 0x102, 'US', 15],
    [0x28, 0x103, 'US', 0],
    [0x28, 0x1050, 'DS', String(window.centre)],
    [0x28, 0x1051, 'DS', String(window.width)],
    [0x28, 0x1052, 'DS', String(intercept)],
    [0x28, 0x1053, 'DS', '1'],
    [0x7fe0, 0x10, 'OW', Buffer.from(points.buffer)],
  ]);
  return dicomFile(STORAGE[modality], id, PLAIN_LITTLE_ENDIAN, content);
}
