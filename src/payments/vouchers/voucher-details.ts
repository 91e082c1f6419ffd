import { format, formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import { type PaidConsultation, paidConsultations, remainingText } from '../../widgets/displays/paid-consultations';
import type { Voucher } from '../model/payment-settings';

/** Details of a voucher, as the screen shows them to the patient. */
export interface VoucherDetails {
  code: string;
  voucherPolicyName?: string;
  /** Text with the number of consultations that are left. Missing if the consultations aren't counted. */
  remainingText?: string;
  consultationsCount: number;
  /** True if the number of consultations is renewed in each period. The screen then doesn't show how many are left. */
  hasPeriod: boolean;
  voucherConsultations: PaidConsultation[];
  expiryDate: string;
  maxBookingDate?: string;
  expired: boolean;
  activeState: boolean;
  depletedState: boolean;
  allowAddNew: boolean;
}

/** Formats a date as the same day in every time zone. */
function dayText(date?: string): string {
  const day = parseDate(date, true);
  return day ? formatDate(day, scheduledDatesHelper.FORMAT1) : '';
}

export function voucherDetails(voucher: Voucher): VoucherDetails {
  const { consultationsCount, maxBookingDate, remainingCount } = voucher;
  const expired = Boolean(voucher.expired);
  const left = remainingCount ?? 0;
  const isDepleted = remainingCount === 0;
  return {
    code: voucher.voucherCode,
    voucherPolicyName: voucher.voucherPolicyName,
    remainingText: remainingCount === null ? undefined : remainingText(consultationsCount, left),
    consultationsCount,
    hasPeriod: Boolean(voucher.consultationsPeriod),
    voucherConsultations: paidConsultations(consultationsCount, left, expired),
    expiryDate: dayText(voucher.expiryDate),
    maxBookingDate: maxBookingDate && format(texts.cannotBookLater, dayText(maxBookingDate)),
    expired,
    activeState: !expired && !isDepleted,
    depletedState: !expired && isDepleted,
    allowAddNew: expired || isDepleted,
  };
}
