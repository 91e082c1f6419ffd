/*
 * Supplies the explanation of the prepayment with the price and, if one was chosen, the paid
 * service. `load` copies both from the context and then opens the view, whose buttons report back
 * to the wizard through events.
 */
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';
import type { NewMessageContext, PaymentFacts } from '../new-message-context';

/** Explains why patients pay first, and what happens if no consultation is possible. */
export class PrepaymentHelpViewModel extends ViewModel<StepEvents> implements StepViewModel {
  wizardPaymentData?: PaymentFacts;
  /** Paid service that was chosen on the doctor's page. */
  paidService?: { name?: string; formattedPrice: string };

  constructor(private readonly services: Pick<Services, 'messageController' | 'priceService' | 'viewService'>) {
    super();
  }

  load(view: ViewEntry | undefined, { paymentServiceData: service, wizardPaymentData }: NewMessageContext = {}): void {
    const { priceService, viewService } = this.services;
    this.wizardPaymentData = wizardPaymentData;
    // Both values are needed for a formatted price. A service with a price of 0 is therefore not
    // shown as a paid service.
    if (service?.price && service.currency)
      this.paidService = {
        name: service.name,
        formattedPrice: priceService.formatPrice(service.price, service.currency),
      };
    viewService.navigateToView(view!, this);
  }

  openConsultationDescription(): void {
    // Triggers no step event, so the wizard stays at this step while the patient reads the
    // description.
    this.services.messageController.openConsultationHelp();
  }

  onContinue(): void {
    this.trigger('done', {});
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}
