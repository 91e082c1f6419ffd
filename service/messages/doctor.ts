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

/** The doctor reads what the patient wrote, and answers once nothing more comes. */
export function letDoctorAnswer(conversation: Conversation, message: StoredMessage): void {
  // What the assistant says isn't meant for the doctor.
  if (message.assistantMessage) return;
  const isRead = isReached(conversation, message);
  if (isRead) conversation.later(() => conversation.markSeen(), 1 / 3);
  conversation.later(() => {
    const { messages } = conversation;
    // Whoever writes two messages in a row gets one answer.
    if (messages.at(-1) === message) {
      const unanswered = messages.slice(messages.findLastIndex(({ isOutgoing }) => !isOutgoing) + 1);
      for (const card of isRead ? answersTo(unanswered, conversation.share.isGroupChat) : [byAssistant])
        send(conversation, card);
    }
    takeCase(conversation);
  });
}
