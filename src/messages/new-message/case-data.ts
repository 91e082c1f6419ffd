import { isOwnDoctors, type NewMessageContext } from './new-message-context';

/** What the service must know of a new case: all that the patient has answered on the way. */
export function caseDataOf(context: NewMessageContext): object | undefined {
  if (!isOwnDoctors(context.otherRecipient)) return;
  const { specialty, language, additionalData, childId } = context;
  return { specialty, language, additionalData, childId };
}
