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

/** For the `RecordSender`: whatever is corrected on the way, it stays one message. Another person, doctor or specialty gets
 *  another one. */
export function formOf(context: NewMessageContext): object {
  const { additionalData, childId, otherRecipient, specialty } = context;
  const name = [otherRecipient?.shareId, specialty, childId, additionalData?.askForMyself].join();
  context.forms = { [name]: {}, ...context.forms };
  return context.forms[name]!;
}
