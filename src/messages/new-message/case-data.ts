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

/** Returns an empty object that stands for one message. Messages with the same recipient, specialty and person get the
 *  same object, even if the patient has corrected the text. `RecordSender` recognises a second attempt by this object,
 *  so that the message doesn't arrive twice. */
export function formOf(context: NewMessageContext): object {
  const { additionalData, childId, otherRecipient, specialty } = context;
  const name = [otherRecipient?.shareId, specialty, childId, additionalData?.askForMyself].join();
  context.forms = { [name]: {}, ...context.forms };
  return context.forms[name]!;
}
