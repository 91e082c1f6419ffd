import { reactive, watch } from 'vue';
import type { ThreadMessage } from '../../messages';
import { stored } from '../../shell/storage/keys';

/** The call that the page is in, and when it began. There is one at most: whoever joins another is told so. */
export const currentCall = reactive({ id: '', start: 0 });

interface Place {
  userId: string;
  shareId: string;
}

/** the open conversation, as long as somebody calls there */
let offering: Place | undefined;

/** Scripts of editions know it as a global of the page. */
export function publishCurrentCall(): void {
  Object.defineProperty(globalThis, 'currentCallId', {
    get: () => currentCall.id,
    set: (id: string | undefined) => {
      currentCall.id = id ?? '';
    },
    configurable: true,
  });
}

/** The user has answered. */
export function beginCurrentCall({ callId, date, shareId }: ThreadMessage, userId: string): void {
  Object.assign(currentCall, { id: callId, start: Date.parse(date) });
  leadBackTo({ userId, shareId });
}

/** Another call may have begun meanwhile. */
export function endCurrentCall(callId: string): void {
  if (currentCall.id === callId) currentCall.id = '';
  if (!currentCall.id) leadBackTo(offering);
}

/** The open conversation offers a call. Nothing: it no longer does, or was left. */
export function offerCall(place?: Place): void {
  offering = place;
  if (!currentCall.id) leadBackTo(place);
}

/** A page that is loaded anew opens this conversation. */
function leadBackTo(place?: Place): void {
  if (place) stored.runningCall.write(place);
  else stored.runningCall.remove();
}

/** Resolves once the page is in no call. */
export async function untilCallIsOver(): Promise<void> {
  while (currentCall.id) await new Promise<unknown>((resolve) => watch(currentCall, resolve, { once: true }));
}
