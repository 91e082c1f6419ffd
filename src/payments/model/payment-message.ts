import type { IsoDate } from '../../shell/requests/wire-types';
import type { InternalProviderId } from './payment-order';
import type { Price } from './price';
import type { DoctorPrepayment, PaymentStatus } from './share-payments';

/** Fields of a conversation message that is about a payment. */
export interface PaymentMessageFields {
  paymentMessage?: PaymentMessage;
  /** Set on messages that report a prepayment. */
  doctorPrepayment?: DoctorPrepayment;
  /** Set if the patient has given reasons for declining a payment. */
  rejectFeedback?: { reasons: string[] };
}

/** Payment request of a doctor, or a message about its result. */
export interface PaymentMessage extends Partial<Price> {
  /** Id of the `SharePayment` that the message is about. */
  id: string;
  /** 1 means that the doctor requests the payment, and 3 means that the patient declines it. */
  type?: 1 | 3;
  /** Status at the time of the message. The `SharePayment` has the current status. */
  status?: PaymentStatus;
  providerPrice?: number;
  providerCurrency?: string;
  isPaidService?: boolean;
  serviceDesc?: string;
  paidServiceName?: string;
  availableDeposit?: Price;
  /** Price before the deposit is deducted. */
  requestPrice?: number;
  paymentEndDate?: IsoDate;
  patientCancelled?: boolean;
}

/** Fields that payments add to the card of a message. */
export interface PaymentCardFields {
  statusMsg?: string;
  /** This field and the next two are the current state of the payment, from the conversation's record. */
  isRequest?: boolean;
  isAccepted?: boolean;
  isRejected?: boolean;
  /** True if the message asks for a payment. Stays true after the patient has paid or declined. */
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

/** Price that is split into parts for the screen. */
export interface PriceParts {
  /** Whole part of the amount. */
  basePrice: number | string;
  /** Decimal separator and decimals; empty without decimals. */
  reminder: string;
  currencySign: string;
  signAfterNumber: boolean;
}
