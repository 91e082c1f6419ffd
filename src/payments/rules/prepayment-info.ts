import type { DoctorRecord } from '../../doctors';
import type { PrepaymentDef } from '../model/doctor-terms';

/** What a conversation asks for before the patient can write. */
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
  const {
    followupDays,
    isNextConsultation,
    requestDepositPrepayment,
    requestFullPrepayment,
    shouldShowXdayPeriodText,
  } = prepaymentDef;
  if (requestFullPrepayment)
    return { isNextConsultation, followupDays, shouldShowXdayPeriodText, needPrepayment: true };
  return requestDepositPrepayment ? { needPrepayment: true } : undefined;
}
