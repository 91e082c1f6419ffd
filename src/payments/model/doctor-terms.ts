import type { IsoDate, MultilingualText } from '../../shell/requests/wire-types';
import type { InternalProviderId } from './payment-order';
import type { DoctorPrice, Price } from './price';

/** How long one paid consultation lasts. */
export interface ConsultationSetting {
  /** milliseconds */
  consultationDuration?: number;
  noConsultationEnd?: boolean;
}

export interface SubscriptionPlan {
  description?: MultilingualText;
  price: Price;
  consultations: number;
  months: number;
  /** what one consultation costs under the plan */
  consultationPrice?: { price: number };
  [other: string]: unknown;
}

/** The patient's plan with one doctor. */
export interface CurrentSubscription {
  planConsultations: number;
  planMonths: number;
  /** consultations left */
  remainingCount: number;
  /** only "rejected" has a meaning here */
  status?: string;
  date: IsoDate;
  expiryDate: IsoDate;
  expired?: boolean;
  subscriptionPrice: Price;
  planConsultationSetting?: ConsultationSetting | null;
}

/** What must be paid before writing to the doctor. Empty: nothing ever. */
export interface PrepaymentDef {
  requestFullPrepayment?: boolean;
  requestDepositPrepayment?: boolean;
  depositPrice?: DoctorPrice;
  followupDays?: number;
  prepaymentSetting?: ConsultationSetting;
  shouldShowXdayPeriodText?: boolean;
  /** the conversation has begun: a payment is due once the last paid consultation is over */
  isNextConsultation?: boolean;
}

/** The doctor's plans and the patient's subscription to one. Empty: the doctor offers none. */
export interface SubscriptionDef {
  /** greatest discount first */
  doctorPlans?: (SubscriptionPlan & { consultationDiscount: number | ''; planDiscountText: string })[];
  approveSubscription?: boolean;
  maxDiscountText?: string;
  hasActiveSubscription?: boolean;
  isSubscribed?: boolean;
  allowSubscribe?: boolean;
  inactiveSubscr?: boolean;
}

/** The part of a doctor's record that the payment rules write. Everybody else only reads it. */
export interface DoctorPaymentState {
  prepaymentDef?: PrepaymentDef;
  subscriptionDef?: SubscriptionDef;
  /** the patient must pay before the next message */
  isPendingPrepayment?: boolean;
  /** pays in place of money; a voucher comes before a subscription */
  doctorPaymentProvider?: Exclude<InternalProviderId, 'demopay'>;
  patientVoucherAccepted?: boolean;
  patientSubscrAccepted?: boolean;
}
