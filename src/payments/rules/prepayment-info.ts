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
  // `prepaymentDef.isNextConsultation` is true as soon as the conversation has a message, for example the doctor's
  // greeting after a referral. Only a payment shows that there was a consultation.
  const wasPaid = originalShare.payments?.some(({ status }) => status === PaymentStatus.Paid);
  const isNextConsultation = Boolean(prepaymentDef.isNextConsultation && wasPaid);
  if (requestFullPrepayment)
    return { isNextConsultation, followupDays, shouldShowXdayPeriodText, needPrepayment: true };
  return requestDepositPrepayment ? { needPrepayment: true } : undefined;
}
