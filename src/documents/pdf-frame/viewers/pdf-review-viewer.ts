import { PdfDocumentViewer } from './pdf-document-viewer';

/** Viewer that shows a document with its filled boxes, and lets nobody change them. */
export class PdfReviewViewer extends PdfDocumentViewer {
  override readonly canFill = false;

  protected override initSavedElements(): void {
    const { elementsFill, elementsEdit } = this.record().docPdfData ?? {};
    this.drawElements(elementsFill ?? elementsEdit);
  }
}
