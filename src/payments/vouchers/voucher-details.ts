import { format, formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { PaidConsultation } from '../../widgets/displays/ConsultationsCard.vue';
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
    remainingText: remainingCount === null ? undefined : remainingOf(left, consultationsCount),
    consultationsCount,
    hasPeriod: Boolean(voucher.consultationsPeriod),
    voucherConsultations: Array.from({ length: consultationsCount }, (_, index) =>
      index < left ? { [expired ? 'notUsedExpired' : 'notUsed']: true } : {},
    ),
    expiryDate: dayText(voucher.expiryDate),
    maxBookingDate: maxBookingDate && format(texts.cannotBookLater, dayText(maxBookingDate)),
    expired,
    activeState: !expired && !isDepleted,
    depletedState: !expired && isDepleted,
    allowAddNew: expired || isDepleted,
  };
}

const remainingOf = (left: number, all: number): string =>
  left > 0 ? format(texts.usedConsultationsText, left, all) : '0';
