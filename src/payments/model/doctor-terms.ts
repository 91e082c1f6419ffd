import type { IsoDate, MultilingualText } from '../../shell/requests/wire-types';
import type { InternalProviderId } from './payment-order';
import type { DoctorPrice, Price } from './price';

/** Settings for the duration of one paid consultation. */
export interface ConsultationSetting {
  /** Duration in milliseconds. */
  consultationDuration?: number;
  noConsultationEnd?: boolean;
}

export interface SubscriptionPlan {
  description?: MultilingualText;
  price: Price;
  consultations: number;
  months: number;
  /** Price of one consultation under the plan. */
  consultationPrice?: { price: number };
  [other: string]: unknown;
}

/** The patient's subscription to one doctor. */
export interface CurrentSubscription {
  planConsultations: number;
  planMonths: number;
  /** Number of consultations that are left. */
  remainingCount: number;
  /** Status of the subscription. The only value that the application uses is "rejected". */
  status?: string;
  date: IsoDate;
  expiryDate: IsoDate;
  expired?: boolean;
  subscriptionPrice: Price;
  planConsultationSetting?: ConsultationSetting | null;
}

/** Prepayment that a doctor requires. If neither the full price nor a deposit is requested, nothing has to be paid. */
export interface PrepaymentDef {
  requestFullPrepayment?: boolean;
  requestDepositPrepayment?: boolean;
  depositPrice?: DoctorPrice;
  followupDays?: number;
  prepaymentSetting?: ConsultationSetting;
  shouldShowXdayPeriodText?: boolean;
  /** True after the first message. From then on, only the full price can be due, never a deposit. */
  isNextConsultation?: boolean;
}

/** The doctor's subscription plans, and the patient's subscription to this doctor. */
export interface SubscriptionDef {
  /** Plans with the greatest discount first. */
  doctorPlans?: (SubscriptionPlan & { consultationDiscount: number | ''; planDiscountText: string })[];
  approveSubscription?: boolean;
  maxDiscountText?: string;
  hasActiveSubscription?: boolean;
  isSubscribed?: boolean;
  allowSubscribe?: boolean;
  inactiveSubscr?: boolean;
}

/** Fields of a doctor's record that say what the patient has to pay, and how. */
export interface DoctorPaymentState {
  prepaymentDef?: PrepaymentDef;
  subscriptionDef?: SubscriptionDef;
  /** True if the patient must pay before the next message. */
  isPendingPrepayment?: boolean;
  /** Set if the patient pays this doctor without money: with a voucher or with a subscription. If the patient has both,
   *  this is the voucher. */
  doctorPaymentProvider?: Exclude<InternalProviderId, 'demopay'>;
  patientVoucherAccepted?: boolean;
  patientSubscrAccepted?: boolean;
}
