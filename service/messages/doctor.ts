import { isAway } from '../doctors/away';
import { answersTo } from './answers';
import { emergencies, withoutDoctor } from './answers/emergencies';
import { call, callEnd } from './cards/calls';
import { takeCase } from './cases';
import type { Conversation, StoredMessage } from './conversation';

/** Answer times that a doctor lets it ring. */
const RINGING = 20;

function hangUp(conversation: Conversation, { callConnected, callId }: StoredMessage): void {
  if (!callConnected) conversation.announce(conversation.addCard(callEnd, { callId }));
}

function answer(conversation: Conversation, message: StoredMessage): void {
  // Whoever writes two messages in a row gets one answer.
  if (conversation.messages.at(-1) !== message) return;
  for (const card of answersTo(conversation)) {
    const written = conversation.addCard(card);
    conversation.announce(written);
    if (written.callRequestStart) ring(conversation, written);
  }
}

function ring(conversation: Conversation, call: StoredMessage): void {
  conversation.patient.awaitedCalls.add(call.callId!);
  conversation.later(() => hangUp(conversation, call), RINGING);
}

/** The doctor calls as soon as the patient has opened the application. */
export function callOnArrival(conversation: Conversation, patience = 50): void {
  conversation.later(() => {
    if (!conversation.patient.listeners.size) return patience && callOnArrival(conversation, patience - 1);
    const written = conversation.addCard(call);
    conversation.announce(written);
    ring(conversation, written);
  });
}

/** Whoever is away is only told of urgent messages, and only when they have agreed to that. */
const isReached = ({ doctor: { doctorAwayMode }, isAnswered }: Conversation, { isUrgent }: StoredMessage) =>
  isAnswered && (!isAway(doctorAwayMode) || (isUrgent && doctorAwayMode?.receiveUrgentMessages));

/** The doctor reads what the patient wrote, and answers once nothing more comes. */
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
