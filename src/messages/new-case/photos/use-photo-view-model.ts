/*
 * Shows the chosen photo through an object URL and reports the patient's decision as an event:
 * `useImage` to keep it, `cancel` to pick another, `view_closed` to go back. None of these events
 * carries the file.
 */
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';

interface PreviewEvents extends StepEvents {
  cancel: object;
  useImage: object;
}

/** Preview of a photo before it is uploaded. */
export class UsePhotoViewModel extends ViewModel<PreviewEvents> implements StepViewModel {
  readonly src: string;

  constructor(
    photo: File,
    private readonly services: Pick<Services, 'viewService'>,
  ) {
    super();
    this.src = URL.createObjectURL(photo);
    // The browser keeps the photo's data alive until its object URL is revoked, so the revocation
    // is registered here as cleanup.
    this.track(() => () => URL.revokeObjectURL(this.src));
  }

  load(view: ViewEntry | undefined): void {
    this.services.viewService.navigateToView(view!, this);
  }

  onNewPhoto(): void {
    this.trigger('cancel', {});
  }

  onUse(): void {
    this.trigger('useImage', {});
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}
