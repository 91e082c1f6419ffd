import type { ThreadMessage, ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';

/** Stores that the patient took part in the call, and notifies scripts of clinics. */
export function saveMessageConnected(
  message: ThreadMessage,
  thread: ThreadRecord,
  { messageController }: Pick<Services, 'messageController'>,
): void {
  const originalMessage = { ...message, callConnected: true };
  messageController.triggerMessagesEvent('onCallConnected', { message: { originalMessage }, thread });
  void messageController.updateThreadMessage({ originalMessage }, { callConnected: true });
}
