import type { DoctorRecord } from '../../doctors';
import type { PrepaymentDef } from '../model/doctor-terms';
import { PaymentStatus } from '../model/share-payments';

/** Information about a payment that is required before the patient can write. */
export interface PrepaymentInfo
  extends Partial<Pick<PrepaymentDef, 'followupDays' | 'isNextConsultation' | 'shouldShowXdayPeriodText'>> {
  needPrepayment: true;
}

export function getPrepaymentInfo({
  isPendingPrepayment,
  originalShare,
  prepaymentDef = {},
}: DoctorRecord): PrepaymentInfo | undefined {
  if (!isPendingPrepayment || (originalShare.isCustomRequest && !originalShare.payments?.length)) return;
  const { followupDays, requestDepositPrepayment, requestFullPrepayment, shouldShowXdayPeriodText } = prepaymentDef;
  // `prepaymentDef.isNextConsultation` is already true after a first message, even if there was no consultation yet. So
  // this function also checks that the patient has paid before, because each consultation is paid in advance.
  const wasPaid = originalShare.payments?.some(({ status }) => status === PaymentStatus.Paid);
  const isNextConsultation = Boolean(prepaymentDef.isNextConsultation && wasPaid);
  if (requestFullPrepayment)
    return { isNextConsultation, followupDays, shouldShowXdayPeriodText, needPrepayment: true };
  return requestDepositPrepayment ? { needPrepayment: true } : undefined;
}
