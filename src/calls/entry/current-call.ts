import { reactive } from 'vue';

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

/** Another call may have begun meanwhile. */
export function endCurrentCall(callId: string): void {
  if (currentCall.id === callId) currentCall.id = '';
}
