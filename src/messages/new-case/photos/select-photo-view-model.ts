import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';

export type PhotoType = 'closeImage' | 'overviewImage';

interface PhotoEvents extends StepEvents {
  photoReady: { photo: File };
}

/** Step that asks for a photo of the skin, either a close-up or an overview. */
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

  /** Lets the patient take or choose a photo. The step stays open if they choose none. */
  async takePhoto(): Promise<void> {
    const { dialogs, imageFileUpload } = this.services;
    if (dialogs.checkForOffline()) return;
    await imageFileUpload.selectUploadImages({ imageAndPdf: true, mimeType: 'image/*' });
    const photo = imageFileUpload.fileUploadElement.files?.[0];
    if (photo) this.trigger('photoReady', { photo });
  }

  /** Skips this photo and all photos after it. */
  onSkip(): void {
    this.trigger('done', { result: { skip: true } });
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}
