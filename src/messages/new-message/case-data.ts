import type { Share } from '../../doctors';
import type { CaseData } from '../rules/new-message-body';
import { isOwnDoctors, type NewMessageContext } from './new-message-context';

/** Returns the data that the service needs for a new case, or undefined if the message isn't a case. */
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

/** Returns the object that identifies a message if the patient sends it again, even with a corrected text. */
export function formOf(context: NewMessageContext): object {
  const { additionalData, childId, otherRecipient, specialty } = context;
  const name = [otherRecipient?.shareId, specialty, childId, additionalData?.askForMyself].join();
  context.forms = { [name]: {}, ...context.forms };
  return context.forms[name]!;
}
