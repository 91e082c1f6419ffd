import { callEnd } from '../messages/cards/calls';
import { Conversation } from '../messages/conversation';
import type { World } from '../world';

/** Ends a call on the doctor's side, by adding a message to the conversation. */
export function endCall(world: World, callId: string): void {
  for (const patient of world.patients.values()) {
    const start = patient.records('message').find((message) => message.callId === callId);
    if (!start) continue;
    const conversation = Conversation.find(patient, start.shareId);
    conversation.announce(conversation.addCard(callEnd, { callId }));
  }
}
