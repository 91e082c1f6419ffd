/*
 * Opens PDF documents in a viewer, either to sign or to review them. A signed document comes back
 * through the `signedPdfReady` event, while the check for a signature from another device runs at
 * the start and again through `holdSave`.
 */
import { texts } from '../../localization';
import { RawService } from '../../toolkit';
import type { ImageRecord } from '../model/image-record';
import { type PdfViewerNeeds, PdfViewerService } from './pdf-viewer-service';
import { pdfViewerView } from './views';

declare module '../../shell/services' {
  interface Services {
    pdfService: PdfService;
  }
}

/** Opens PDF documents to be filled in, signed or viewed. */
export class PdfService extends RawService {
  constructor(private readonly services: PdfViewerNeeds) {
    super();
    services.viewService.registerViews([pdfViewerView]);
  }

  createPdfViewer(): PdfViewerService {
    return new PdfViewerService(this.services);
  }

  /** Opens a document to be signed. `isSigned` resolves with whether it was already signed on another device. */
  openSignDocument(record: ImageRecord, callback: (signed: ImageRecord[]) => void, isSigned = async () => false): void {
    const { dialogs, navigation, viewService } = this.services;
    const viewModel = this.createPdfViewer().loadFile(record, 'sign');
    // Resolves with true if the document was already signed; the message appears only if `leave`
    // returns a truthy value.
    const leaveSigned = async () => {
      if (!(await isSigned())) return false;
      viewModel.prepareIframe();
      if (viewService.leave(viewModel)) void dialogs.showMessage(texts.answeredElsewhere);
      return true;
    };
    void leaveSigned();
    viewModel.holdSave = async () => {
      const leaving = leaveSigned();
      // The same promise is waited for here and returned below, so each hold asks `isSigned` just
      // once.
      await navigation.guardSlowPromise(leaving);
      return leaving;
    };
    viewModel.bind('signedPdfReady', ({ newImage }) => {
      // Without `newImage`, this handler neither leaves the view nor calls `callback`.
      if (!newImage) return;
      viewService.leave(viewModel);
      callback(newImage);
    });
  }

  openReviewDocument(record: ImageRecord): void {
    this.createPdfViewer().loadFile(record, 'review');
  }
}
