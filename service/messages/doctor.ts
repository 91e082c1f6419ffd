import { isAway } from '../doctors/away';
import { answerTo } from './answers';
import { emergencies, withoutDoctor } from './answers/emergencies';
import { callEnd } from './cards/calls';
import { takeCase } from './cases';
import type { Conversation, StoredMessage } from './conversation';

/** Answer times that a doctor lets it ring. */
const RINGING = 20;

function hangUp(conversation: Conversation, { callConnected }: StoredMessage): void {
  if (!callConnected) conversation.announce(conversation.addCard(callEnd));
}

function answer(conversation: Conversation, message: StoredMessage): void {
  // Whoever writes two messages in a row gets one answer.
  if (conversation.messages.at(-1) !== message) return;
  const written = conversation.addCard(answerTo(conversation));
  conversation.announce(written);
  if (!written.callRequestStart) return;
  conversation.patient.awaitedCalls.add(written.callId!);
  conversation.later(() => hangUp(conversation, written), RINGING);
}

/** Whoever is away is only told of urgent messages, and only when they have agreed to that. */
const isReached = ({ doctor: { doctorAwayMode }, isAnswered }: Conversation, { isUrgent }: StoredMessage) =>
  isAnswered && (!isAway(doctorAwayMode) || (isUrgent && doctorAwayMode?.receiveUrgentMessages));

/** The doctor reads what the patient wrote, and answers what was written last. */
export function letDoctorAnswer(conversation: Conversation, message: StoredMessage): void {
  // What the assistant says isn't meant for the doctor.
  if (message.assistantMessage) return;
  if (isReached(conversation, message)) {
    conversation.later(() => conversation.markSeen(), 1 / 3);
    conversation.later(() => answer(conversation, message));
    return;
  }
  if (emergencies.some(({ fits }) => fits(message)))
    conversation.later(() => conversation.announce(conversation.addCard(withoutDoctor)), 1 / 3);
  conversation.later(() => takeCase(conversation));
}
