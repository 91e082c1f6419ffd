import type { Services } from '../../shell/services';
import type { PdfViewers } from './frame-contract';

/** Returns the address of the page that shows PDF documents. In the phone's application, this page is a file beside the
 *  current one. */
export const framePage = ({ page }: Pick<Services, 'page'>): string =>
  page.isNativeShell ? 'openPdf.html' : '/openPdf';

/** Returns the viewers from the page in the frame. Returns undefined if the browser shows an error page there, because
 *  access to that page is denied. */
export function viewersOf(frame: Event): PdfViewers | undefined {
  try {
    return ((frame.target as HTMLIFrameElement).contentWindow as { pdfViewers?: PdfViewers } | null)?.pdfViewers;
  } catch {
    return undefined;
  }
}
