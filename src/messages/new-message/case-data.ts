import type { Share } from '../../doctors';
import type { CaseData } from '../rules/new-message-body';
import { isOwnDoctors, type NewMessageContext } from './new-message-context';

/** Returns the data that the service needs for a new case. Returns undefined if the message isn't addressed to the
 *  service's own doctors, because only messages to them start a case. */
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

/** Returns an empty object that identifies the message which the patient is writing. If sending fails and the patient
 *  tries again, `RecordSender` recognises the message by this object, so that it doesn't arrive twice. The object stays
 *  the same if the patient corrects the text in between. If the patient chooses another recipient, specialty or person,
 *  this function returns another object, because that is another message. */
export function formOf(context: NewMessageContext): object {
  const { additionalData, childId, otherRecipient, specialty } = context;
  const name = [otherRecipient?.shareId, specialty, childId, additionalData?.askForMyself].join();
  context.forms = { [name]: {}, ...context.forms };
  return context.forms[name]!;
}
