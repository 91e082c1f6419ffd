import type { IsoDate } from '../../shell/requests/wire-types';
import type { PaymentProviderId } from './payment-order';

export const PaymentStatus = { Pending: 1, Paid: 2, Rejected: 3 } as const;
export type PaymentStatus = (typeof PaymentStatus)[keyof typeof PaymentStatus];

/** A payment of one conversation; a share lists them from the oldest on. */
export interface SharePayment {
  id: string;
  /** the provider's id */
  paymentId?: string;
  /** 1: the doctor asked for it */
  type?: number;
  status: PaymentStatus;
  provider?: PaymentProviderId;
  settleDate?: IsoDate;
  /** end of the paid response time */
  paymentEndDate?: IsoDate;
  patientCancelled?: boolean;
}

/** What the patient paid before writing to a doctor. */
export interface DoctorPrepayment {
  provider: PaymentProviderId;
  /** major units */
  originalAmount: number;
  originalCurrency: string;
  date?: IsoDate;
  /** `paymentId` of the share's payment */
  paymentId?: string;
  paymentEndDate?: IsoDate;
  /** may arrive as text, or negative */
  responseHours?: number | string;
  isDepositPrepayment?: boolean;
}
