import type { DoctorPrice } from '../../payments';
import type { IsoDate } from '../../shell/requests/wire-types';

/** Appointment of the booking platform. If it is moved to another time, there is a new record with another `aptId` but
 *  the same `od_id`. */
export interface Appointment {
  aptId: string;
  od_id: string;
  aptDate: IsoDate;
  od_appointment?: PlatformAppointment;
  /** Duration in milliseconds. The default is 15 minutes. */
  aptVideoDuration?: number;
  aptVideoDesc?: string;
  /** True for a visit to the doctor's practice, false for a video consultation. */
  aptInPerson?: boolean;
  aptClinic?: string;
  siteLocation?: string;
  aptCanceled?: boolean;
  /** Ids (`aptId`) of earlier records that were cancelled when this appointment was changed. */
  oldCanceled?: string[];

  videoPendingPay?: boolean;
  videoPaid?: boolean;
  /** First day on which the patient can pay. */
  videoAllowPayDate?: IsoDate;
  videoPaymentCancelled?: boolean;
  /** Time at which the appointment is cancelled if it isn't paid. */
  cancelNotPaidDate?: IsoDate;
  aptVideoPrice?: DoctorPrice;
  paymentRefund?: { amount: number; currency: string };
}

/** Appointment as the booking platform stores it. */
export interface PlatformAppointment {
  /** Date in the doctor's calendar. Like `time`, it is local and has no time zone. */
  date?: string;
  time?: string;
  datetimeUTC?: string;
  /** `od_id`s of the follow-up appointments. */
  group?: string[];
  /** Used instead of `group` on some of the platform's sites. */
  block_ids?: string[];
  /** `od_id` of the main appointment, if this one is a follow-up. */
  in_group?: string;
  /** Used instead of `in_group` on some of the platform's sites. */
  in_block?: string;
  details?: { notes?: string };
}
