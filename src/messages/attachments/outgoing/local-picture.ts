import { givesTruePictures } from '../../../shell/helpers/true-pictures';

/** Maximum width and height of a thumbnail in pixels. */
const LONGEST = 400;

/** Resolves with a picture from the device. Rejects if the browser can't display it. */
export async function readPicture(src: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = src;
  await image.decode();
  return image;
}

/** Returns a thumbnail as a data URL. Returns undefined if the browser falsifies the pixels of a canvas, which some do
 *  as a protection against fingerprinting. */
export function shrinkPicture(image: HTMLImageElement): string | undefined {
  if (!givesTruePictures()) return;
  const { naturalHeight, naturalWidth } = image;
  const scale = Math.min(1, LONGEST / Math.max(naturalWidth, naturalHeight));
  const canvas = Object.assign(document.createElement('canvas'), {
    width: Math.round(naturalWidth * scale),
    height: Math.round(naturalHeight * scale),
  });
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL('image/jpeg', 0.8);
}
