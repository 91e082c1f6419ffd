import type { IsoDate } from '../../shell/requests/wire-types';

/** Consultations that a partner has paid for: each patient has one voucher at most. */
export interface Voucher {
  voucherCode: string;
  /** id: doctors list those that they accept */
  voucherPolicy: string;
  voucherPolicyName?: string;
  /** null: not counted */
  remainingCount: number | null;
  consultationsCount: number;
  /** set when the consultations begin anew each period */
  consultationsPeriod?: unknown;
  /** last day */
  expiryDate: IsoDate;
  /** no appointment can be booked for a later day */
  maxBookingDate?: IsoDate;
  expired?: boolean;
}

/** Something that the provider of the service sells beside consultations. */
export interface PaidService {
  _id: string;
  name: string;
  price: number;
  currency: string;
  responseTime?: unknown;
  description?: string;
  customData?: unknown;
}

declare module '../../shell/user/user-data' {
  interface CustomData {
    patientVoucher?: Voucher;
    /** When there are any, every consultation is paid in full beforehand. */
    paidServices?: PaidService[];
    /** how long a paid consultation lasts when the doctor doesn't say (milliseconds) */
    consultationEndTime?: number;
  }
}
