import { format, texts } from '../../localization';

/** One that was paid in advance. Without a mark it has been used. */
export interface PaidConsultation {
  /** can still be used */
  notUsed?: boolean;
  /** was left over when the time was up */
  notUsedExpired?: boolean;
}

/** The state of a plan or a voucher. */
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

/** Its last day, as the card lists it. */
export const lastDay = (expiryDate = '', isExpired = false) => ({
  label: isExpired ? texts.voucherExpiredOn : texts.voucherExpiresOn,
  text: expiryDate,
});
