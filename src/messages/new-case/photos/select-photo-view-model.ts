import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';

export type PhotoType = 'closeImage' | 'overviewImage';

interface PhotoEvents extends StepEvents {
  photoReady: { photo: File };
}

/** Asks for a photo of the skin, from near or from further away. */
export class SelectPhotoViewModel extends ViewModel<PhotoEvents> implements StepViewModel {
  constructor(
    readonly photoType: PhotoType,
    private readonly services: Pick<Services, 'dialogs' | 'imageFileUpload' | 'viewService'>,
  ) {
    super();
  }

  load(view: ViewEntry | undefined): void {
    this.services.viewService.navigateToView(view!, this);
  }

  /** Stays open when the patient chooses nothing. */
  async takePhoto(): Promise<void> {
    const { dialogs, imageFileUpload } = this.services;
    if (dialogs.checkForOffline()) return;
    await imageFileUpload.selectUploadImages({ imageAndPdf: true, mimeType: 'image/*' });
    const photo = imageFileUpload.fileUploadElement.files?.[0];
    if (photo) this.trigger('photoReady', { photo });
  }

  /** without this photo and the next one */
  onSkip(): void {
    this.trigger('done', { result: { skip: true } });
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}
