import type { Services } from '../../shell/services';
import type { PdfViewers } from './frame-contract';

/** The page that shows PDF documents. Inside the phone's application it lies beside this one. */
export const framePage = ({ page }: Pick<Services, 'page'>): string =>
  page.isNativeShell ? 'openPdf.html' : '/openPdf';

/** Nothing when the browser shows its own error page instead, which belongs to nobody. */
export function viewersOf(frame: Event): PdfViewers | undefined {
  try {
    return ((frame.target as HTMLIFrameElement).contentWindow as { pdfViewers?: PdfViewers } | null)?.pdfViewers;
  } catch {
    return undefined;
  }
}
