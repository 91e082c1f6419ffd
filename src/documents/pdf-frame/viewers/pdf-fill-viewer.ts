import { PdfDocumentViewer } from './pdf-document-viewer';

/** Fills in the boxes that the patient has placed before, as far as they like, and makes a new document of it. */
export class PdfFillViewer extends PdfDocumentViewer {
  protected override async save(): Promise<void> {
    const isFilled = this.getChangedPagesNumbers().length > 0;
    const [image = this.record()] = isFilled ? await this.saveNewImage() : [];
    this.raise('filledPdfReady', { image });
  }
}
