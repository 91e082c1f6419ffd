/*
 * Ties the id and page element of the PDF screen to its component, which is imported dynamically.
 */
import { defineView } from '../../shell/navigation/view-service';
import type { PdfViewerViewModel } from './pdf-viewer-view-model';

/** View for all PDF documents. */
export const pdfViewerView = defineView<PdfViewerViewModel>({
  viewId: 'pdfViewer',
  elementId: '#view-pdf',
  screen: () => import('./PdfViewerScreen.vue'),
});
