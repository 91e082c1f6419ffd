import type { Share } from '../../doctors';
import type { CaseData } from '../rules/new-message-body';
import { isOwnDoctors, type NewMessageContext } from './new-message-context';

/** What the service must know of a new case: all that the patient has answered on the way. */
export function caseDataOf(context: NewMessageContext): CaseData | undefined {
  const { otherRecipient } = context;
  if (!isOwnDoctors(otherRecipient)) return;
  const { additionalData, childId, language, specialty } = context;
  const { caseTransaction, currency, email, isFreeCase, isPaymentOrder, promoCode, transactionId, urgent } = context;
  const { dataVisibilityType, endDate, profileVisible, startDate } =
    (otherRecipient as { originalShare?: Share }).originalShare ?? {};
  return {
    specialty,
    language,
    additionalData,
    childId,
    profileVisible,
    dataVisibilityType,
    startDate,
    endDate,
    urgent,
    currency,
    email,
    transactionId,
    caseTransaction,
    promoCode,
    isPaymentOrder,
    isFreeCase,
  };
}
