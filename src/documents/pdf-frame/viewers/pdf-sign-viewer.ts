import { fill, texts } from '../../../localization';
import { isFilled } from '../boxes/placed-box';
import { hostPage } from '../host-page';
import { showPage } from '../screen/page-places';
import { PdfDocumentViewer } from './pdf-document-viewer';

/** Viewer that fills in and signs a document which somebody has prepared for the patient. No box may stay empty. */
export class PdfSignViewer extends PdfDocumentViewer {
  protected override initSavedElements(): void {
    this.drawElements(this.record().docPdfData?.elementsFill);
  }

  /** Returns whether all boxes are filled, and the numbers of the pages with empty boxes, from 1. */
  isFileFilled(): { status: boolean; pages: number[] } {
    const pages = this.pages.flatMap((_page, index) => (this.boxesOf(index).every(isFilled) ? [] : index + 1));
    return { status: pages.length === 0, pages };
  }

  override async prepareAndSave(): Promise<void> {
    if (!this.isSaveEnabled) return;
    const { status, pages } = this.isFileFilled();
    if (status) return super.prepareAndSave();
    await hostPage.showMessage(fill(texts.viewerNotFilledFieldsMessage, { pages: pages.join(', ') }));
    showPage(pages[0]! - 1);
  }

  protected override async save(): Promise<void> {
    this.raise('signedPdfReady', { newImage: await this.saveNewImage() });
  }
}
