import dicomParser, { type DataSet } from 'dicom-parser';
import type { Raster } from './raster';

/** The two ways in which the points stand there as they are. */
const PLAIN = ['1.2.840.10008.1.2', '1.2.840.10008.1.2.1'];

export const isMedical = (bytes: Buffer): boolean => bytes.toString('latin1', 128, 132) === 'DICM';

/** Draws the first frame of a medical picture in its own window; nothing for packed ones. */
export function drawMedical(bytes: Buffer): Raster | undefined {
  const file = dicomParser.parseDicom(bytes);
  const points = file.elements.x7fe00010;
  if (!points || !PLAIN.includes(file.string('x00020010') ?? '') || file.uint16('x00280002') !== 1) return;
  const [height, width] = [file.uint16('x00280010')!, file.uint16('x00280011')!];
  const read = reader(file, bytes, points.dataOffset);
  const [slope, intercept] = [file.floatString('x00281053') ?? 1, file.floatString('x00281052') ?? 0];
  const values = Float32Array.from({ length: width * height }, (_, index) => read(index) * slope + intercept);
  const { lowest, range } = windowOf(file, values);
  const isInverted = file.string('x00280004') === 'MONOCHROME1';
  const data = new Uint8Array(width * height * 3);
  for (const [index, value] of values.entries()) {
    const light = Math.min(1, Math.max(0, (value - lowest) / range));
    data.fill(Math.round(255 * (isInverted ? 1 - light : light)), index * 3, index * 3 + 3);
  }
  return { width, height, data };
}

function reader(file: DataSet, bytes: Buffer, start: number): (index: number) => number {
  if (file.uint16('x00280100') === 8) return (index) => bytes.readUInt8(start + index);
  if (file.uint16('x00280103')) return (index) => bytes.readInt16LE(start + index * 2);
  return (index) => bytes.readUInt16LE(start + index * 2);
}

function windowOf(file: DataSet, values: Float32Array): { lowest: number; range: number } {
  const [centre, width] = [file.floatString('x00281050'), file.floatString('x00281051')];
  if (centre !== undefined && width) return { lowest: centre - width / 2, range: width };
  const [lowest, highest] = values.reduce(([low, high], value) => [Math.min(low, value), Math.max(high, value)], [
    Number.POSITIVE_INFINITY,
    Number.NEGATIVE_INFINITY,
  ] as [number, number]);
  return { lowest, range: highest - lowest || 1 };
}
