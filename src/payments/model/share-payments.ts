import type { IsoDate } from '../../shell/requests/wire-types';
import type { PaymentProviderId } from './payment-order';

export const PaymentStatus = { Pending: 1, Paid: 2, Rejected: 3 } as const;
export type PaymentStatus = (typeof PaymentStatus)[keyof typeof PaymentStatus];

/** Payment in one conversation. The conversation's record lists its payments, with the oldest first. */
export interface SharePayment {
  id: string;
  /** Id of the payment at the provider. */
  paymentId?: string;
  /** 1 means that the doctor has asked for the payment. */
  type?: number;
  status: PaymentStatus;
  provider?: PaymentProviderId;
  settleDate?: IsoDate;
  /** End of the response time that the patient has paid for. */
  paymentEndDate?: IsoDate;
  patientCancelled?: boolean;
}

/** Payment that the patient made before writing to a doctor. */
export interface DoctorPrepayment {
  provider: PaymentProviderId;
  /** Amount in major units, such as euros. */
  originalAmount: number;
  originalCurrency: string;
  date?: IsoDate;
  /** Refers to the `SharePayment` with the same `paymentId`. */
  paymentId?: string;
  paymentEndDate?: IsoDate;
  /** Hours within which the doctor should reply. The service may send them as a text or with a minus sign, which has no
   *  meaning. */
  responseHours?: number | string;
  isDepositPrepayment?: boolean;
}
