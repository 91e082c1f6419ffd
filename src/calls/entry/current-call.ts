import { reactive, watch } from 'vue';
import type { ThreadMessage } from '../../messages';
import { stored } from '../../shell/storage/keys';

/** The call that the page is in. There is one at most: whoever joins another is told so. */
export const currentCall = reactive({ id: '' });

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

/** The user has answered. From now on a reload leads back to the conversation of the call. */
export function beginCurrentCall({ callId, shareId }: ThreadMessage, userId: string): void {
  currentCall.id = callId!;
  stored.runningCall.write({ userId, shareId });
}

/** Another call may have begun meanwhile. */
export function endCurrentCall(callId: string): void {
  if (currentCall.id === callId) currentCall.id = '';
  if (!currentCall.id) stored.runningCall.remove();
}

/** Resolves once the page is in no call. */
export async function untilCallIsOver(): Promise<void> {
  while (currentCall.id) await new Promise<unknown>((resolve) => watch(currentCall, resolve, { once: true }));
}
