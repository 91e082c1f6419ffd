import { texts } from '../../../localization';
import { givesTruePictures } from '../../../shell/helpers/true-pictures';
import type { PlacedBox } from '../boxes/placed-box';
import { bytesOf } from '../file/data-uri';
import type { PdfFile } from '../file/pdf-file';
import { drawPages } from './draw-pages';

/** Enough to tell a comma from a point. */
const RESOLUTION = 0.5;

async function pixelsOf(file: PdfFile, index: number): Promise<Uint8ClampedArray> {
  const canvas = document.createElement('canvas');
  await (await file.draw(index, RESOLUTION, canvas)).done;
  return canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data;
}

async function looksSame(shown: PdfFile, copy: string, pagesNumbers: number[]): Promise<boolean> {
  const written = await shown.openOther(bytesOf(copy));
  try {
    for (const number of pagesNumbers) {
      const [before, after] = [await pixelsOf(shown, number - 1), await pixelsOf(written, number - 1)];
      if (before.length !== after.length || before.some((value, at) => value !== after[at])) return false;
    }
    return true;
  } finally {
    written.close();
  }
}

/** The whole document with its boxes, as data address: it shows what the screen does, and nothing else. `merge` puts
 *  drawn pages into the stored document. All pages count from 1. */
export async function copyDocument(
  file: PdfFile,
  boxes: PlacedBox[],
  changedPages: number[],
  merge: (customFile: string, pagesNumbers: number[]) => Promise<string>,
): Promise<string> {
  if (!givesTruePictures()) throw texts.viewerFalsePictures;
  const write = async (pages: number[]) => merge(await drawPages(file, pages, boxes), pages);
  const all = Array.from({ length: file.pagesCount }, (_, index) => index + 1);
  const hasLayers = await file.hasLayers();
  const kept: number[] = [];
  for (const number of all)
    if (!changedPages.includes(number) && !hasLayers && (await file.isBare(number - 1))) kept.push(number);
  const copy = await write(all.filter((number) => !kept.includes(number)));
  // The site may read a damaged or forged document in another way than this page.
  return (await looksSame(file, copy, kept)) ? copy : write(all);
}
