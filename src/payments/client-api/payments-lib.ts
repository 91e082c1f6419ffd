import type { OtherOrderData, PaymentOrder, PaymentProviderId, PaymentPurpose } from '../model/payment-order';

/** Options with which a clinic's script starts a payment. Their names can't change. */
interface NewPayment {
  paymentProvider: PaymentProviderId;
  price: number;
  currency: string;
  paymentProcessor?: PaymentPurpose;
  shareId?: string;
  patientEmail?: string;
  otherParams?: OtherOrderData | null;
  isWalletPayment?: boolean;
}

type Start = (provider: PaymentProviderId, order: PaymentOrder) => void;

/** Starts payments for scripts of clinics, in the same way as the application's own payments. */
export class PaymentsLib {
  #start?: Start;
  /** Payments that were requested before the application was loaded. */
  #waiting: Parameters<Start>[] = [];

  startNewPayment(options: NewPayment): void {
    const { currency, isWalletPayment, otherParams, patientEmail, paymentProcessor, paymentProvider, price, shareId } =
      options;
    const order: PaymentOrder = {
      price,
      currency,
      paymentPurpose: paymentProcessor ?? 'doctorConsultationPayment',
      shareId,
      email: patientEmail,
      otherOrderData: otherParams,
      isWalletPayment,
    };
    if (this.#start) this.#start(paymentProvider, order);
    else this.#waiting.push([paymentProvider, order]);
  }

  /** Called by the application when it is ready. Starts the payments that were requested before. */
  connect(start: Start): void {
    this.#start = start;
    for (const payment of this.#waiting.splice(0)) start(...payment);
  }
}
