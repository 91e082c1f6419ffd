/*
 * Hands itself to the view service as the view's model, then reports the patient's choice as a
 * step event: continuing triggers 'done' and going back 'view_closed'. Opening the consultation
 * help goes through the message controller and triggers neither event.
 */
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';

/** Explains the advantages of a subscription to a doctor. */
export class SubscriptionHelpViewModel extends ViewModel<StepEvents> implements StepViewModel {
  constructor(private readonly services: Pick<Services, 'messageController' | 'viewService'>) {
    super();
  }

  load(view: ViewEntry | undefined): void {
    this.services.viewService.navigateToView(view!, this);
  }

  openConsultationDescription(): void {
    this.services.messageController.openConsultationHelp();
  }

  onContinue(): void {
    this.trigger('done', {});
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}
