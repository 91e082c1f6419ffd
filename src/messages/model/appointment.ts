import type { DoctorPrice } from '../../payments';
import type { IsoDate } from '../../shell/requests/wire-types';

/** An appointment of the booking platform. One that was moved comes again with a new `aptId` and the same `od_id`. */
export interface Appointment {
  aptId: string;
  od_id: string;
  aptDate: IsoDate;
  od_appointment?: PlatformAppointment;
  /** milliseconds; missing: 15 minutes */
  aptVideoDuration?: number;
  aptVideoDesc?: string;
  /** at the doctor's practice; else a video consultation */
  aptInPerson?: boolean;
  aptClinic?: string;
  siteLocation?: string;
  aptCanceled?: boolean;
  /** `aptId`s that a change of this appointment cancelled */
  oldCanceled?: string[];

  videoPendingPay?: boolean;
  videoPaid?: boolean;
  /** first day on which it can be paid */
  videoAllowPayDate?: IsoDate;
  videoPaymentCancelled?: boolean;
  /** cancelled when not paid by then */
  cancelNotPaidDate?: IsoDate;
  aptVideoPrice?: DoctorPrice;
  paymentRefund?: { amount: number; currency: string };
}

/** The platform's own record. Its names for follow-ups differ by site. */
export interface PlatformAppointment {
  /** wall clock of the doctor's calendar */
  date?: string;
  time?: string;
  datetimeUTC?: string;
  /** `od_id`s of the follow-ups */
  group?: string[];
  block_ids?: string[];
  /** `od_id` of the appointment that this one follows */
  in_group?: string;
  in_block?: string;
  details?: { notes?: string };
}
