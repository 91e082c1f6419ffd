/*
 * Works out what the patient has to pay and then leads through the explanations to the payment.
 * `start` stores the payment and its display data in the context before the base class starts the
 * steps, because the steps read both. Explanations that don't apply to the doctor or the kind of
 * payment are left out.
 */
import type { DoctorRecord } from '../../../doctors';
import { payConsultationView } from '../../../payments';
import type { Services } from '../../../shell/services';
import { StepWizard } from '../../../shell/steps/step-wizard';
import { NewMessageViews } from '../../views';
import { confirmVisitedStep } from '../ask/confirm-visited';
import type { NewMessageContext } from '../new-message-context';
import { FollowupHelpViewModel } from './followup-help-view-model';
import { PrepaymentHelpViewModel } from './prepayment-help-view-model';

/** Steps for a doctor who must be paid before the patient writes: explanations first, then the payment. */
export class PayDoctorWizard extends StepWizard<NewMessageContext> {
  constructor(private readonly all: Services) {
    super(all);
    this.steps = [
      {
        id: 'doctorPrepaymentHelp',
        view: NewMessageViews.doctorPrepaymentHelp,
        // With a subscription credit, there is no prepayment to explain. If no payment was found,
        // the help is still shown, but without a price.
        create: ({ requiredDoctorPrepayment }) =>
          requiredDoctorPrepayment?.provider === 'subscription_credit' ? undefined : new PrepaymentHelpViewModel(all),
      },
      {
        id: 'doctorFollowupHelp',
        view: NewMessageViews.doctorFollowupHelp,
        // Without a text for the follow-up period, there is nothing to explain, so the step is
        // left out.
        create: ({ otherRecipient }) =>
          (otherRecipient as DoctorRecord).followupDaysText ? new FollowupHelpViewModel(all) : undefined,
      },
      confirmVisitedStep(all),
      { id: 'payConsultation', view: payConsultationView, create: () => all.prepaymentService.createPrepaymentStep() },
    ];
  }

  override start(context: NewMessageContext): void {
    context.name = 'PayDoctorWizard';
    const { prepaymentService, priceService } = this.all;
    const payment = prepaymentService.getRequiredPrepayment(context.otherRecipient as DoctorRecord);
    // Both fields are written on each start, even with undefined, so a payment worked out for an
    // earlier recipient doesn't remain.
    context.requiredDoctorPrepayment = payment;
    // No price is shown if a subscription pays.
    context.wizardPaymentData =
      payment && payment.provider !== 'subscription_credit'
        ? {
            priceFormatted: priceService.formatPrice(payment.price, payment.currency),
            isForDeposit: payment.isForDeposit,
            voucherEnabled: payment.provider === 'vemoravoucher',
          }
        : undefined;
    // Must come last, since `create` and `load` of the steps use the fields set above.
    super.start(context);
  }
}
