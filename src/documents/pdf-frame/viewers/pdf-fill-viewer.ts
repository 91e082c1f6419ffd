import { PdfDocumentViewer } from './pdf-document-viewer';

/** Viewer for filling in boxes that the patient has placed earlier, with `PdfEditViewer`. Boxes may stay empty. If at
 *  least one is filled, the result is stored as a new document. */
export class PdfFillViewer extends PdfDocumentViewer {
  protected override async save(): Promise<void> {
    const isFilled = this.getChangedPagesNumbers().length > 0;
    const [image = this.record()] = isFilled ? await this.saveNewImage() : [];
    this.raise('filledPdfReady', { image });
  }
}
