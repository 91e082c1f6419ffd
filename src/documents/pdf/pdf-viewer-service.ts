import type { Services } from '../../shell/services';
import type { ImageRecord } from '../model/image-record';
import type { PdfAction } from './frame-contract';
import { PdfViewerViewModel } from './pdf-viewer-view-model';
import { pdfViewerView } from './views';

export type PdfViewerNeeds = Pick<Services, 'app' | 'dialogs' | 'navigation' | 'page' | 'site' | 'viewService'>;

export class PdfViewerService {
  constructor(private readonly services: PdfViewerNeeds) {}

  /** Opens a document in a viewer. When it is saved, the returned view model triggers an event with the result. */
  loadFile(record: ImageRecord, action: PdfAction): PdfViewerViewModel {
    const viewModel = new PdfViewerViewModel(this.services, record, action);
    this.services.viewService.navigateToView(pdfViewerView, viewModel);
    return viewModel;
  }
}
