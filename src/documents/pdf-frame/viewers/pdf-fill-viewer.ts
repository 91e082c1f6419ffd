import { PdfDocumentViewer } from './pdf-document-viewer';

/** Viewer that fills in the boxes which the patient has placed before. Some may stay empty. The result is stored as a
 *  new document, unless all of them are empty. */
export class PdfFillViewer extends PdfDocumentViewer {
  protected override async save(): Promise<void> {
    const isFilled = this.getChangedPagesNumbers().length > 0;
    const [image = this.record()] = isFilled ? await this.saveNewImage() : [];
    this.raise('filledPdfReady', { image });
  }
}
