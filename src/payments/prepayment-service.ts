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

/** Some doctors are paid before the patient writes to them. */
export class PrepaymentService {
  constructor(private readonly services: Services) {}

  /** Nothing when the doctor asks for none. */
  getRequiredPrepayment({
    doctorConsultationPrice,
    doctorPaymentProvider: forced,
    prepaymentDef = {},
  }: DoctorRecord): PrepaymentDescription | undefined {
    // A voucher and a subscription pay whole consultations.
    const isFull = Boolean(forced || prepaymentDef.requestFullPrepayment);
    const isForDeposit = !forced && Boolean(prepaymentDef.requestDepositPrepayment);
    const price = isFull ? doctorConsultationPrice : isForDeposit ? prepaymentDef.depositPrice : undefined;
    if (!price) return;
    const purpose = isFull ? PaymentPurpose.FullPrepayment : PaymentPurpose.ForDeposit;
    return { price: price.price, currency: price.sign, purpose, isForDeposit, provider: forced ?? '' };
  }

  /** The last step before a new conversation with a doctor who is paid first. */
  createPrepaymentStep(): ConsultationPrepaymentViewModel {
    return this.#paying(new ConsultationPrepaymentViewModel(this.services));
  }

  /** The same for a subscription. */
  createSubscriptionStep(): SubscriptionPlanViewModel {
    return this.#paying(new SubscriptionPlanViewModel(this.services));
  }

  /** Pays what the patient has chosen, and connects the two before if they aren't yet. Answers the doctor's record. Says
   *  itself what goes wrong. Nothing is paid when the patient has gone back before: `isWanted` tells. */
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
    if (!isWanted()) {
      window?.close();
      return connected;
    }
    const description = params.paymentPurpose === PaymentPurpose.ForDeposit ? texts.vemoraDeposit : '';
    void paymentService.startPayment(provider, { ...params, shareId: connected.shareId, description }, window);
    return connected;
  }

  /** The next consultation of a patient who has subscribed to the doctor. */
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

  /** One press pays once. Whoever goes back meanwhile stays there. */
  #paying<Step extends ConsultationPrepaymentViewModel | SubscriptionPlanViewModel>(step: Step): Step {
    let isLeft = false;
    step.bind('view_closed', () => {
      isLeft = true;
    });
    const goOn = (otherRecipient: DoctorRecord) => step.trigger('done', { result: { otherRecipient } });
    // The way leads to the conversation, whoever has paid.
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
