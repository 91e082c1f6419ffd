import type { IsoDate } from '../../shell/requests/wire-types';

/** Voucher for consultations that a partner has paid for. A patient has one at most. */
export interface Voucher {
  voucherCode: string;
  /** Id of the voucher's policy. Doctors have a list of the policies that they accept. */
  voucherPolicy: string;
  voucherPolicyName?: string;
  /** Number of consultations that are left, or null if they aren't counted. */
  remainingCount: number | null;
  consultationsCount: number;
  /** Set if the number of consultations is renewed in each period. */
  consultationsPeriod?: unknown;
  /** Last day on which the voucher is valid. */
  expiryDate: IsoDate;
  /** Last day for which an appointment can be booked with the voucher. */
  maxBookingDate?: IsoDate;
  expired?: boolean;
}

/** Service that patients can buy besides consultations. */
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
    /** Services that this patient can buy. If there are any, every consultation must be paid in full beforehand. */
    paidServices?: PaidService[];
    /** Milliseconds that a paid consultation lasts, unless the doctor has set another duration. */
    consultationEndTime?: number;
  }
}
