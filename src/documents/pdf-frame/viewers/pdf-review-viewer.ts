import { PdfDocumentViewer } from './pdf-document-viewer';

/** Viewer that only shows what others have entered. */
export class PdfReviewViewer extends PdfDocumentViewer {
  override readonly canFill = false;

  protected override initSavedElements(): void {
    const { elementsFill, elementsEdit } = this.record().docPdfData ?? {};
    this.drawElements(elementsFill ?? elementsEdit);
  }
}
