import { isAway } from '../doctors/away';
import { answersTo, byAssistant } from './answer';
import { callEnd } from './cards/calls';
import type { Card } from './cards/card';
import { takeCase } from './cases';
import type { Conversation, StoredMessage } from './conversation';

/** Answer times that a doctor lets it ring. */
const RINGING = 20;

function hangUp(conversation: Conversation, { callConnected, callId }: StoredMessage): void {
  if (!callConnected) conversation.announce(conversation.addCard(callEnd, { callId }));
}

export function send(conversation: Conversation, card: Card): void {
  const written = conversation.addCard(card);
  conversation.announce(written);
  if (!written.callRequestStart) return;
  conversation.patient.awaitedCalls.add(written.callId!);
  conversation.later(() => hangUp(conversation, written), RINGING);
}

/** Writes or calls as soon as the patient has opened the application. */
export function sendOnArrival(conversation: Conversation, card: Card, patience = 50): void {
  conversation.later(() => {
    if (conversation.patient.listeners.size) send(conversation, card);
    else if (patience) sendOnArrival(conversation, card, patience - 1);
  });
}

/** Whoever is away is only told of urgent messages, and only when they have agreed to that. */
const isReached = ({ doctor: { doctorAwayMode }, isAnswered }: Conversation, { isUrgent }: StoredMessage) =>
  isAnswered && (!isAway(doctorAwayMode) || (isUrgent && doctorAwayMode?.receiveUrgentMessages));

/** What patients have written since their doctor last answered: calls and notices come in between. */
const unanswered = new WeakMap<Conversation['share'], StoredMessage[]>();

/** The doctor reads what the patient wrote, and answers once nothing more comes. */
export function letDoctorAnswer(conversation: Conversation, message: StoredMessage): void {
  // What the assistant says isn't meant for the doctor.
  if (message.assistantMessage) return;
  const { share } = conversation;
  const isRead = isReached(conversation, message);
  if (isRead) conversation.later(() => conversation.markSeen(), 1 / 3);
  // A payment says all by itself.
  if (message.paymentMessage) return;
  const written = [...(unanswered.get(share) ?? []), message];
  unanswered.set(share, written);
  conversation.later(() => {
    // Whoever writes two messages in a row gets one answer.
    if (unanswered.get(share) === written) {
      unanswered.delete(share);
      for (const card of isRead ? answersTo(written, share.isGroupChat) : [byAssistant]) send(conversation, card);
    }
    takeCase(conversation);
  });
}
