import type { Services } from '../../shell/services';
import type { PdfViewers } from './frame-contract';

/** Returns the address of the page that shows PDF documents. In the phone's application, this page is a file beside the
 *  current one. */
export const framePage = ({ page }: Pick<Services, 'page'>): string =>
  page.isNativeShell ? 'openPdf.html' : '/openPdf';

/** Returns the viewers of the page in the frame, or undefined if that page has failed to load. */
export function viewersOf(frame: Event): PdfViewers | undefined {
  try {
    return ((frame.target as HTMLIFrameElement).contentWindow as { pdfViewers?: PdfViewers } | null)?.pdfViewers;
  } catch {
    // Instead of the page, the frame contains an error page of the browser, which can't be read.
    return undefined;
  }
}
