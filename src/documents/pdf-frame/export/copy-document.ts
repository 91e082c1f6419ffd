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

/** Whether all pages of the copy look as here: the drawn ones as their sheets, the others as the document's own. */
async function looksSame(copy: PdfFile, file: PdfFile, sheets: PdfFile, drawn: number[]): Promise<boolean> {
  if (copy.pagesCount !== file.pagesCount) return false;
  for (let index = 0; index < file.pagesCount; index++) {
    const sheet = drawn.indexOf(index + 1);
    const before = await (sheet < 0 ? pixelsOf(file, index) : pixelsOf(sheets, sheet));
    const after = await pixelsOf(copy, index);
    if (before.length !== after.length || before.some((value, at) => value !== after[at])) return false;
  }
  return true;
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
  const all = Array.from({ length: file.pagesCount }, (_, index) => index + 1);
  const hasLayers = await file.hasLayers();
  const drawn: number[] = [];
  for (const number of all)
    if (changedPages.includes(number) || hasLayers || !(await file.isBare(number - 1))) drawn.push(number);
  const customFile = await drawPages(file, drawn, boxes);
  const copy = await merge(customFile, drawn);
  const [written, sheets] = [await file.openOther(bytesOf(copy)), await file.openOther(bytesOf(customFile))];
  const isTrue = await looksSame(written, file, sheets, drawn);
  written.close();
  sheets.close();
  // The site may read a damaged or forged document in another way than this page. Then nothing of it is kept.
  return isTrue ? copy : drawPages(file, all, boxes);
}
