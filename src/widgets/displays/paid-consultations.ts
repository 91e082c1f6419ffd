import { format, texts } from '../../localization';

/** Consultation that was paid in advance. It has been used if neither field is set. */
export interface PaidConsultation {
  /** true if the consultation can still be used */
  notUsed?: boolean;
  /** true if the consultation wasn't used before it expired */
  notUsedExpired?: boolean;
}

/** State of a plan or a voucher with consultations. If no field is true, the plan or voucher can still be used. */
interface State {
  rejected?: boolean;
  expired?: boolean;
  depletedState?: boolean;
}

export const paidConsultations = (all: number, left: number, isOver: boolean): PaidConsultation[] =>
  Array.from({ length: all }, (_, index) => (index < left ? { [isOver ? 'notUsedExpired' : 'notUsed']: true } : {}));

export const remainingText = (all: number, left: number): string =>
  left > 0 ? format(texts.usedConsultationsText, left, all) : '0';

export function stateText({ depletedState, expired, rejected }: State): string {
  if (rejected) return texts.rejectedStateLabel;
  if (expired) return texts.voucherExpiredLabel;
  return depletedState ? texts.voucherDepletedLabel : texts.voucherActiveLabel;
}

/** Returns the last day of validity with its label, for the card of a plan or a voucher. */
export const lastDay = (expiryDate = '', isExpired = false) => ({
  label: isExpired ? texts.voucherExpiredOn : texts.voucherExpiresOn,
  text: expiryDate,
});
