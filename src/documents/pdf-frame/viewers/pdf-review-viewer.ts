import { PdfDocumentViewer } from './pdf-document-viewer';

/** Shows what others have entered. Nothing can be changed. */
export class PdfReviewViewer extends PdfDocumentViewer {
  override readonly canFill = false;

  protected override initSavedElements(): void {
    const { elementsFill, elementsEdit } = this.record().docPdfData ?? {};
    this.drawElements(elementsFill ?? elementsEdit);
  }
}
