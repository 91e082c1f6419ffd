/**
 * Finds the orientation tag in a JPEG's Exif segment by stepping from segment to segment until the
 * image data starts. Without the tag, the result is 1.
 */
const EXIF = 0xffe1;
const START_OF_SCAN = 0xffda;
const ORIENTATION = 0x0112;

/** How the camera was held when it took this JPEG: 1 for upright, up to 8. */
export function readOrientation(jpeg: Buffer): number {
  let place = 2;
  while (place + 4 < jpeg.length) {
    const marker = jpeg.readUInt16BE(place);
    const length = jpeg.readUInt16BE(place + 2);
    if (marker === START_OF_SCAN) break;
    if (marker === EXIF && jpeg.toString('latin1', place + 4, place + 8) === 'Exif')
      return readTag(jpeg.subarray(place + 10, place + 2 + length));
    // The length counts its own two bytes but not the marker's: a length of 16 moves `place` 18
    // bytes on.
    place += 2 + length;
  }
  return 1;
}

function readTag(tiff: Buffer): number {
  const isLittle = tiff.toString('latin1', 0, 2) === 'II';
  const short = (place: number) => (isLittle ? tiff.readUInt16LE(place) : tiff.readUInt16BE(place));
  const directory = isLittle ? tiff.readUInt32LE(4) : tiff.readUInt32BE(4);
  for (let entry = 0; entry < short(directory); entry++) {
    const place = directory + 2 + entry * 12;
    if (short(place) === ORIENTATION) return short(place + 8);
  }
  return 1;
}
