import type { ThreadMessage, ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';

/** The service, the device and scripts of editions learn that the patient was in the call. */
export function saveMessageConnected(
  message: ThreadMessage,
  thread: ThreadRecord,
  { messageController }: Pick<Services, 'messageController'>,
): void {
  const originalMessage = { ...message, callConnected: true };
  messageController.triggerMessagesEvent('onCallConnected', { message: { originalMessage }, thread });
  void messageController.updateThreadMessage({ originalMessage }, { callConnected: true });
}
