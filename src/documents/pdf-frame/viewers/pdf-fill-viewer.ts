import { PdfDocumentViewer } from './pdf-document-viewer';

/** Viewer for filling in boxes that the patient has placed with `PdfEditViewer`. Boxes may stay empty. */
export class PdfFillViewer extends PdfDocumentViewer {
  protected override async save(): Promise<void> {
    const isFilled = this.getChangedPagesNumbers().length > 0;
    const [image = this.record()] = isFilled ? await this.saveNewImage() : [];
    this.raise('filledPdfReady', { image });
  }
}
