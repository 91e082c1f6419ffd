/*
 * Runs the steps that lead a patient to a subscription: help, a confirmation, then payment. The
 * context carries the one decision between them: start derives isSubscriptionRequest from the
 * chosen doctor's record, and the second step reads it when it is created.
 */
import type { DoctorRecord } from '../../../doctors';
import { paySubscriptionView } from '../../../payments';
import type { Services } from '../../../shell/services';
import { StepWizard } from '../../../shell/steps/step-wizard';
import { NewMessageViews } from '../../views';
import { ConfirmVisitedDoctorViewModel } from '../ask/confirm-visited';
import type { NewMessageContext } from '../new-message-context';
import { SubscriptionHelpViewModel } from './subscription-help-view-model';

/** Steps for a subscription to a doctor. With some doctors, the patient can only request a subscription, and the doctor
 *  must approve it. */
export class SubscribeDoctorWizard extends StepWizard<NewMessageContext> {
  constructor(services: Services) {
    super(services);
    this.steps = [
      {
        id: 'doctorSubscriptionHelp',
        view: NewMessageViews.doctorSubscriptionHelp,
        create: () => new SubscriptionHelpViewModel(services),
      },
      {
        id: 'verifySubscriptionView',
        view: NewMessageViews.verifySubscriptionView,
        // Without a request to approve, the step gets no view model.
        create: ({ isSubscriptionRequest }) =>
          isSubscriptionRequest ? new ConfirmVisitedDoctorViewModel(services) : undefined,
      },
      {
        id: 'paySubscriptionView',
        view: paySubscriptionView,
        create: () => services.prepaymentService.createSubscriptionStep(),
      },
    ];
  }

  override start(context: NewMessageContext): void {
    context.name = 'SubscribeDoctorWizard';
    const { subscriptionDef } = context.otherRecipient as DoctorRecord;
    // Set before the base class starts, since the steps read it from the context. A doctor without
    // a subscriptionDef gives false, the same as one who needs no approval.
    context.isSubscriptionRequest = Boolean(subscriptionDef?.approveSubscription);
    super.start(context);
  }
}
