import type { DoctorRecord } from '../doctors';
import { texts } from '../localization';
import { serviceNow } from '../shell/requests/service-clock';
import type { Services } from '../shell/services';
import { plainCopy } from '../toolkit';
import {
  ConsultationPrepaymentViewModel,
  type PrepaymentDescription,
} from './choice/consultation-prepayment-view-model';
import type { PaymentChoice } from './choice/pay-consultation-view-model';
import { SubscriptionPlanViewModel } from './choice/subscription-plan-view-model';
import { PaymentPurpose } from './model/payment-order';

declare module '../shell/services' {
  interface Services {
    prepaymentService: PrepaymentService;
  }
}

/** Payments to doctors who must be paid before the patient writes to them. */
export class PrepaymentService {
  constructor(private readonly services: Services) {}

  /** Returns the payment that a doctor requires before the patient writes, or undefined if there is none. */
  getRequiredPrepayment({
    doctorConsultationPrice,
    doctorPaymentProvider: forced,
    prepaymentDef = {},
  }: DoctorRecord): PrepaymentDescription | undefined {
    // `forced` is set if a voucher or a subscription pays. Both pay for a whole consultation, never for a deposit.
    const isFull = Boolean(forced || prepaymentDef.requestFullPrepayment);
    const isForDeposit = !forced && Boolean(prepaymentDef.requestDepositPrepayment);
    const price = isFull ? doctorConsultationPrice : isForDeposit ? prepaymentDef.depositPrice : undefined;
    if (!price) return;
    const purpose = isFull ? PaymentPurpose.FullPrepayment : PaymentPurpose.ForDeposit;
    return { price: price.price, currency: price.sign, purpose, isForDeposit, provider: forced ?? '' };
  }

  /** Creates the last step before a new conversation with a doctor who requires a prepayment. */
  createPrepaymentStep(): ConsultationPrepaymentViewModel {
    return this.#paying(new ConsultationPrepaymentViewModel(this.services));
  }

  /** Creates the step in which the patient subscribes to a doctor. */
  createSubscriptionStep(): SubscriptionPlanViewModel {
    return this.#paying(new SubscriptionPlanViewModel(this.services));
  }

  /** Starts the payment after connecting the patient with the doctor. Rejects only if they can't be connected. */
  async startDoctorPrepayment(
    doctor: DoctorRecord,
    { params, provider }: PaymentChoice,
    isWanted = () => true,
  ): Promise<DoctorRecord> {
    const { app, dialogs, paymentService } = this.services;
    const window = paymentService.preparePaymentWindow(provider);
    let connected = doctor;
    if (!doctor.shareId) {
      app.showLoading();
      try {
        connected = await this.#connect(doctor, { params, provider });
      } catch (error) {
        window?.close();
        void dialogs.showMessage(error);
        throw new Error('deposit_payment_error');
      } finally {
        app.hideLoading();
      }
    }
    // The patient has gone back, so nothing is paid.
    if (!isWanted()) {
      window?.close();
      return connected;
    }
    const description = params.paymentPurpose === PaymentPurpose.ForDeposit ? texts.vemoraDeposit : '';
    void paymentService.startPayment(provider, { ...params, shareId: connected.shareId, description }, window);
    return connected;
  }

  /** Pays for the next consultation with the credit of the patient's subscription. */
  subscrCreditPrepayment({ shareId }: Pick<DoctorRecord, 'shareId'>): Promise<void> {
    const order = { paymentPurpose: PaymentPurpose.FullPrepayment, shareId };
    return this.services.paymentService.startPayment('subscription_credit', order);
  }

  #connect(doctor: DoctorRecord, { params, provider }: PaymentChoice): Promise<DoctorRecord> {
    const { currency, price } = params;
    return this.services.doctorService.connectDoctor(doctor, {
      doctorPrepayment: {
        provider,
        originalAmount: price,
        originalCurrency: currency,
        date: new Date(serviceNow()).toISOString(),
      },
    });
  }

  /** Makes `step` start its payment when the patient presses "Pay". */
  #paying<Step extends ConsultationPrepaymentViewModel | SubscriptionPlanViewModel>(step: Step): Step {
    let isLeft = false;
    step.bind('view_closed', () => {
      isLeft = true;
    });
    const goOn = (otherRecipient: DoctorRecord) => step.trigger('done', { result: { otherRecipient } });
    // If the payment was made elsewhere, the flow continues as after a payment on this screen.
    step.bind('settled', () => goOn(plainCopy(step.doctor!)));
    step.bind(
      'pay',
      (choice) =>
        void step.submit(async () => {
          const otherRecipient = await this.startDoctorPrepayment(plainCopy(step.doctor!), choice, () => !isLeft).catch(
            () => undefined,
          );
          if (otherRecipient) return () => goOn(otherRecipient);
        }),
    );
    return step;
  }
}
