import { isAway } from '../doctors/away';
import { answersTo, byAssistant } from './answer';
import { callEnd } from './cards/calls';
import type { Card } from './cards/card';
import { takeCase } from './cases';
import type { Conversation, StoredMessage } from './conversation';

/** Time until the doctor ends an unanswered call, in multiples of the time that doctors take to reply. */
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

/** Sends a card, such as a call, as soon as the patient has opened the application. Gives up after `patience` tries. */
export function sendOnArrival(conversation: Conversation, card: Card, patience = 50): void {
  conversation.later(() => {
    if (conversation.patient.listeners.size) send(conversation, card);
    else if (patience) sendOnArrival(conversation, card, patience - 1);
  });
}

const isReached = ({ doctor: { doctorAwayMode }, isAnswered }: Conversation, { isUrgent }: StoredMessage) =>
  isAnswered && (!isAway(doctorAwayMode) || (isUrgent && doctorAwayMode?.receiveUrgentMessages));

/** Messages that a patient has written since the doctor's last reply, by connection. */
const unanswered = new WeakMap<Conversation['share'], StoredMessage[]>();

/** Lets the doctor read a message, and reply once the patient writes nothing more. */
export function letDoctorAnswer(conversation: Conversation, message: StoredMessage): void {
  if (message.assistantMessage) return;
  const { share } = conversation;
  const isRead = isReached(conversation, message);
  if (isRead) conversation.later(() => conversation.markSeen(), 1 / 3);
  // Payments need no reply.
  if (message.paymentMessage) return;
  const written = [...(unanswered.get(share) ?? []), message];
  unanswered.set(share, written);
  conversation.later(() => {
    // Debounce: only the last of several messages in a row triggers a reply.
    if (unanswered.get(share) === written) {
      unanswered.delete(share);
      for (const card of isRead ? answersTo(written, share.isGroupChat) : [byAssistant]) send(conversation, card);
    }
    takeCase(conversation);
  });
}
