import type { IsoDate } from '../../shell/requests/wire-types';
import type { InternalProviderId } from './payment-order';
import type { Price } from './price';
import type { DoctorPrepayment, PaymentStatus } from './share-payments';

/** What a conversation message carries when it is about money. */
export interface PaymentMessageFields {
  paymentMessage?: PaymentMessage;
  /** on messages that tell of a prepayment */
  doctorPrepayment?: DoctorPrepayment;
  /** the patient said why the payment was declined */
  rejectFeedback?: { reasons: string[] };
}

/** A doctor's payment request, or what became of it. */
export interface PaymentMessage extends Partial<Price> {
  /** `id` of the share's payment */
  id: string;
  /** 1 request, 3 declined */
  type?: 1 | 3;
  /** when the message was written; the share knows today's */
  status?: PaymentStatus;
  providerPrice?: number;
  providerCurrency?: string;
  isPaidService?: boolean;
  serviceDesc?: string;
  paidServiceName?: string;
  availableDeposit?: Price;
  /** before the deposit is deducted */
  requestPrice?: number;
  paymentEndDate?: IsoDate;
  patientCancelled?: boolean;
}

/** What payments add to a message on the screen. */
export interface PaymentCardFields {
  statusMsg?: string;
  /** state of the share's payment */
  isRequest?: boolean;
  isAccepted?: boolean;
  isRejected?: boolean;
  /** the message itself is a request that waited when it was written */
  isPaymentRequest?: boolean;
  isPaidService?: boolean;
  askRejectFeedback?: boolean;
  paymentRequest?: PaymentMessage & PriceParts;
  serviceDesc?: string;
  voucherEnabled?: boolean;
  voucherPaid?: boolean;
  subscrCreditAvailable?: boolean;
  subscrCreditPaid?: boolean;
  requestPriceHidden?: boolean;
  selectedPaymentProvider?: InternalProviderId;
}

/** A price cut up for the screen. */
export interface PriceParts {
  /** whole part */
  basePrice: number | string;
  /** decimal separator and two digits */
  reminder: string;
  currencySign: string;
  signAfterNumber: boolean;
}
