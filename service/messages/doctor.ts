import type { Conversation, StoredMessage } from './conversation';
import { replyTo } from './replies';

/** The doctor reads what the patient wrote, and answers what was written last. */
export function letDoctorAnswer(conversation: Conversation, message: StoredMessage): void {
  const { answerTime } = conversation.patient;
  if (!answerTime) return;
  setTimeout(() => conversation.markSeen(), answerTime / 3).unref();
  setTimeout(() => {
    if (conversation.messages.at(-1) !== message) return;
    conversation.announce(conversation.addTheirs({ message: replyTo(message, conversation.patient.language) }));
  }, answerTime).unref();
}
