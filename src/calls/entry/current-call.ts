import { reactive, watch } from 'vue';
import type { ThreadMessage } from '../../messages';
import { stored } from '../../shell/storage/keys';

/** Call that the user is in on this page: its id (empty without a call), and its start in milliseconds. Nobody can be
 *  in two calls at once. */
export const currentCall = reactive({ id: '', start: 0 });

interface Place {
  userId: string;
  shareId: string;
}

/** Conversation that is open and offers to join a call. */
let offering: Place | undefined;

/** Publishes the current call's id as a global variable for scripts of clinics. */
export function publishCurrentCall(): void {
  Object.defineProperty(globalThis, 'currentCallId', {
    get: () => currentCall.id,
    set: (id: string | undefined) => {
      currentCall.id = id ?? '';
    },
    configurable: true,
  });
}

/** Stores the call that the user has just answered as the current one. */
export function beginCurrentCall({ callId, date, shareId }: ThreadMessage, userId: string): void {
  Object.assign(currentCall, { id: callId, start: Date.parse(date) });
  leadBackTo({ userId, shareId });
}

/** Ends the current call, unless another one has begun in the meantime. */
export function endCurrentCall(callId: string): void {
  if (currentCall.id === callId) currentCall.id = '';
  if (!currentCall.id) leadBackTo(offering);
}

/** Remembers `place`, the open conversation, in which the patient can join a call. If the page is reloaded while the
 *  patient is in no call, this conversation opens again. Call this function without `place` when the conversation
 *  closes, or when the call can no longer be joined. */
export function offerCall(place?: Place): void {
  offering = place;
  if (!currentCall.id) leadBackTo(place);
}

/** Stores which conversation opens after a reload of the page. Without `place`, none does. */
function leadBackTo(place?: Place): void {
  if (place) stored.runningCall.write(place);
  else stored.runningCall.remove();
}

/** Resolves once the page is in no call. */
export async function untilCallIsOver(): Promise<void> {
  while (currentCall.id) await new Promise<unknown>((resolve) => watch(currentCall, resolve, { once: true }));
}
