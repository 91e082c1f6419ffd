import type { Services } from '../../shell/services';
import type { PdfViewers } from './frame-contract';

/** Returns the address of the page that shows PDF documents. In the phone's application, this page is a file beside the
 *  current one. */
export const framePage = ({ page }: Pick<Services, 'page'>): string =>
  page.isNativeShell ? 'openPdf.html' : '/openPdf';

/** Returns the viewers that the page in the frame has published as `pdfViewers`. If the page has failed to load, the
 *  frame contains an error page of the browser, and the result is undefined. Reading from that page may also throw. */
export function viewersOf(frame: Event): PdfViewers | undefined {
  try {
    return ((frame.target as HTMLIFrameElement).contentWindow as { pdfViewers?: PdfViewers } | null)?.pdfViewers;
  } catch {
    return undefined;
  }
}
