/*
 * Ties each way to use a document to its viewer class; the `PdfViewers` type makes the compiler
 * demand an entry for every `PdfAction`.
 */
import type { PdfViewers } from '../pdf/frame-contract';
import { PdfEditViewer } from './viewers/pdf-edit-viewer';
import { PdfFillViewer } from './viewers/pdf-fill-viewer';
import { PdfReviewViewer } from './viewers/pdf-review-viewer';
import { PdfSignViewer } from './viewers/pdf-sign-viewer';

export const pdfViewers: PdfViewers = {
  edit: PdfEditViewer,
  fill: PdfFillViewer,
  sign: PdfSignViewer,
  review: PdfReviewViewer,
};
