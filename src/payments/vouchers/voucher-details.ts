import { format, formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import { type PaidConsultation, paidConsultations, remainingText } from '../../widgets/displays/paid-consultations';
import type { Voucher } from '../model/payment-settings';

/** What the patient sees of a voucher. */
export interface VoucherDetails {
  code: string;
  voucherPolicyName?: string;
  /** missing: the consultations aren't counted */
  remainingText?: string;
  consultationsCount: number;
  /** They begin anew each period, so what is left says nothing. */
  hasPeriod: boolean;
  voucherConsultations: PaidConsultation[];
  expiryDate: string;
  maxBookingDate?: string;
  expired: boolean;
  activeState: boolean;
  depletedState: boolean;
  allowAddNew: boolean;
}

/** The day as it is written, wherever the patient is. */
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
