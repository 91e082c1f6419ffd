import type { OtherOrderData, PaymentOrder, PaymentProviderId, PaymentPurpose } from '../model/payment-order';

/** The names that scripts of editions use. */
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

/** Payments that a script of an edition starts. They go on as any other. */
export class PaymentsLib {
  #start?: Start;
  /** what was asked for before the application was there */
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

  /** Called by the application. */
  connect(start: Start): void {
    this.#start = start;
    for (const payment of this.#waiting.splice(0)) start(...payment);
  }
}
