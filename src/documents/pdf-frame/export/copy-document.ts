import { texts } from '../../../localization';
import { givesTruePictures } from '../../../shell/helpers/true-pictures';
import type { PlacedBox } from '../boxes/placed-box';
import { bytesOf } from '../file/data-uri';
import type { PdfFile } from '../file/pdf-file';
import { drawPages } from './draw-pages';

async function pictureOf(file: PdfFile, index: number): Promise<string> {
  const canvas = document.createElement('canvas');
  // Half the size is enough to tell a comma from a point.
  await (await file.draw(index, 0.5, canvas)).done;
  return canvas.toDataURL();
}

/** How a drawn page lies and what it says. To unpack its picture takes longer than to draw it. */
const factsOf = async (file: PdfFile, at: number) => JSON.stringify([await file.size(at), await file.words(at)]);

/** Whether all pages of the copy are as here: the drawn ones as their sheets, the others as the document's own. */
async function isSame(copy: PdfFile, file: PdfFile, sheets: PdfFile, drawn: number[]): Promise<boolean> {
  if (copy.pagesCount !== file.pagesCount) return false;
  for (let index = 0; index < file.pagesCount; index++) {
    const sheet = drawn.indexOf(index + 1);
    const before = await (sheet < 0 ? pictureOf(file, index) : factsOf(sheets, sheet));
    if (before !== (await (sheet < 0 ? pictureOf : factsOf)(copy, index))) return false;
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
  const drawn: number[] = [];
  for (const number of all)
    if (changedPages.includes(number) || (await file.hasLayers()) || !(await file.isBare(number - 1)))
      drawn.push(number);
  const customFile = await drawPages(file, drawn, boxes);
  const copy = await merge(customFile, drawn);
  const [written, sheets] = [await file.openOther(bytesOf(copy)), await file.openOther(bytesOf(customFile))];
  const isTrue = await isSame(written, file, sheets, drawn);
  written.close();
  sheets.close();
  // The site may read a damaged or forged document in another way than this page. Then nothing of it is kept.
  return isTrue ? copy : drawPages(file, all, boxes);
}
