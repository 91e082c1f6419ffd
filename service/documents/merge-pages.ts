import { PDFDocument } from 'pdf-lib';
import { rewritePdf } from './rewrite-pdf';

export interface MergeTask {
  stored: Uint8Array;
  /** data address of a PDF with the changed pages alone */
  customFile: string;
  /** which ones they are, from 1 */
  pagesNumbers: number[];
}

/** Protected and damaged documents can be read by people, but not by this package. */
const load = (stored: Uint8Array): Promise<PDFDocument> =>
  PDFDocument.load(stored).catch(async () => PDFDocument.load(await rewritePdf(stored, '--decrypt')));

/** Puts changed pages in the place of stored ones. */
export async function mergePages({ stored, customFile, pagesNumbers }: MergeTask): Promise<Uint8Array> {
  const document = await load(stored);
  if (pagesNumbers.length) {
    const changed = await PDFDocument.load(customFile.replace(/^data:.*;base64,/, ''));
    const pages = await document.copyPages(changed, changed.getPageIndices());
    for (const [index, number] of pagesNumbers.entries()) {
      document.removePage(number - 1);
      document.insertPage(number - 1, pages[index]!);
    }
  }
  return document.save();
}
