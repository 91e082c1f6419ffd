import { texts } from '../../../localization';
import { givesTruePictures } from '../../../shell/helpers/true-pictures';
import type { PlacedBox } from '../boxes/placed-box';
import { bytesOf } from '../file/data-uri';
import type { PdfFile } from '../file/pdf-file';
import { drawPages } from './draw-pages';

async function pictureOf(file: PdfFile, index: number): Promise<string> {
  const canvas = document.createElement('canvas');
  // Draws the page at half its size, because that is enough to compare it: even a comma and a full stop differ.
  await (await file.draw(index, 0.5, canvas)).done;
  return canvas.toDataURL();
}

/** Resolves with the size and the text of a page. Pages that `drawPages` has made consist of one picture and the page's
 *  words as invisible text. To check that such a page arrived in the copy, only its size and its text are compared with
 *  the page that was sent, because decoding and comparing the pictures would take longer. */
const factsOf = async (file: PdfFile, at: number) => JSON.stringify([await file.size(at), await file.words(at)]);

/** Checks a copy of `file` in which some pages were drawn anew. `drawn` contains the numbers of these pages, and
 *  `sheets` contains the new pages in the same order. Resolves with true if the copy has these new pages, and if all
 *  its other pages look as in `file`. */
async function isSame(copy: PdfFile, file: PdfFile, sheets: PdfFile, drawn: number[]): Promise<boolean> {
  if (copy.pagesCount !== file.pagesCount) return false;
  for (let index = 0; index < file.pagesCount; index++) {
    const sheet = drawn.indexOf(index + 1);
    const before = await (sheet < 0 ? pictureOf(file, index) : factsOf(sheets, sheet));
    if (before !== (await (sheet < 0 ? pictureOf : factsOf)(copy, index))) return false;
  }
  return true;
}

/** Makes a copy of the document in which everything is drawn that the user has added to its pages: the texts and
 *  signatures in `boxes`. Resolves with the copy as a data URL. */
export async function copyDocument(
  file: PdfFile,
  boxes: PlacedBox[],
  changedPages: number[],
  /** Asks the server for a copy of the document in which `customFile` replaces the pages `pagesNumbers`. */
  merge: (customFile: string, pagesNumbers: number[]) => Promise<string>,
): Promise<string> {
  if (!givesTruePictures()) throw texts.viewerFalsePictures;
  const all = Array.from({ length: file.pagesCount }, (_, index) => index + 1);
  const drawn: number[] = [];
  // Changed pages become pictures, and so do pages that PDF readers may show differently.
  for (const number of all)
    if (changedPages.includes(number) || (await file.hasLayers()) || !(await file.isBare(number - 1)))
      drawn.push(number);
  const customFile = await drawPages(file, drawn, boxes);
  const copy = await merge(customFile, drawn);
  const [written, sheets] = [await file.openOther(bytesOf(copy)), await file.openOther(bytesOf(customFile))];
  const isTrue = await isSame(written, file, sheets, drawn);
  written.close();
  sheets.close();
  // The server makes the copy. It may misread a damaged document, and the copy then has other pages than the patient
  // has seen. In this case, all pages are drawn again as pictures from what the patient sees.
  return isTrue ? copy : drawPages(file, all, boxes);
}
