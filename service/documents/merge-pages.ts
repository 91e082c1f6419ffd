import { PDFDocument } from '@cantoo/pdf-lib';
import { rewritePdf } from './rewrite-pdf';

export interface MergeTask {
  stored: Uint8Array;
  /** data address of a PDF with the changed pages alone */
  customFile: string;
  /** which ones they are, from 1 */
  pagesNumbers: number[];
}

/** Puts changed pages in the place of stored ones. */
export async function mergePages({ stored, customFile, pagesNumbers }: MergeTask): Promise<Uint8Array> {
  // Protected documents that open without a password can be signed as well.
  const document = await PDFDocument.load(stored, { password: '' });
  if (pagesNumbers.length) {
    const changed = await PDFDocument.load(customFile.replace(/^data:.*;base64,/, ''));
    const pages = await document.copyPages(changed, changed.getPageIndices());
    for (const [index, number] of pagesNumbers.entries()) {
      document.removePage(number - 1);
      document.insertPage(number - 1, pages[index]!);
    }
  }
  // Without this the scans of the pages that were taken out would stay in the file.
  return rewritePdf(await document.save());
}
