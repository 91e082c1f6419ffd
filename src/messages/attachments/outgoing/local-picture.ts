import { givesTruePictures } from '../../../shell/helpers/true-pictures';

/** pixels of the longer side */
const LONGEST = 400;

/** A picture that the browser has read from the device. Rejects for one that it can't draw. */
export async function readPicture(src: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = src;
  await image.decode();
  return image;
}

/** As a data address, of the size that lists show. Nothing in a browser that would hand out a false picture. */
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
