import dicomParser, { type DataSet } from 'dicom-parser';

const POINTS = 'x7fe00010';

export const isMedical = (bytes: Buffer): boolean => bytes.toString('latin1', 128, 132) === 'DICM';

function headOf(bytes: Buffer): DataSet | undefined {
  try {
    return dicomParser.parseDicom(bytes, { untilTag: POINTS });
  } catch {
    // The header can't be read if the file is damaged or compressed.
    return;
  }
}

/** Returns the size of the picture from the file's header, or `undefined` for medical files without a picture. */
export function sizeOfMedical(bytes: Buffer): { width: number; height: number } | undefined {
  const head = headOf(bytes);
  const [width, height] = [head?.uint16('x00280011'), head?.uint16('x00280010')];
  return width && height ? { width, height } : undefined;
}

const DIRECTORY = '1.2.840.10008.1.3.10';

/** Returns whether a file is the list of all files on a hospital's disc. */
export const isDirectory = (bytes: Buffer): boolean =>
  isMedical(bytes) && headOf(bytes)?.string('x00020002') === DIRECTORY;
