import { PDFDocument } from '@cantoo/pdf-lib';
import { rewritePdf } from './rewrite-pdf';

export interface MergeTask {
  stored: Uint8Array;
  /** data URL of a PDF that contains only the changed pages */
  customFile: string;
  /** numbers of the changed pages, from 1 */
  pagesNumbers: number[];
}

/** Replaces pages of a stored document by changed ones. */
export async function mergePages({ stored, customFile, pagesNumbers }: MergeTask): Promise<Uint8Array> {
  // Some protected documents open with an empty password, so anybody can read them. Patients must be able to sign
  // these.
  const document = await PDFDocument.load(stored, { password: '' });
  if (pagesNumbers.length) {
    const changed = await PDFDocument.load(customFile.replace(/^data:.*;base64,/, ''));
    const pages = await document.copyPages(changed, changed.getPageIndices());
    for (const [index, number] of pagesNumbers.entries()) {
      document.removePage(number - 1);
      document.insertPage(number - 1, pages[index]!);
    }
  }
  // Removes the content of the replaced pages, such as scans, which would otherwise stay in the file.
  return rewritePdf(await document.save());
}
