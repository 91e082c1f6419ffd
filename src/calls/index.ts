import type { PushPayload } from '../shell/notifications/payloads';
import type { Services } from '../shell/services';
import { currentCall } from './entry/current-call';
import type { CallViewModel } from './screen/call-view-model';
import { videoCallView } from './views';

export {
  type CallCardFields,
  type CallCustomData,
  type CallIceServer,
  type CallMessageFields,
  type CallRecording,
  isCallStart,
} from './model/call-message';

/** An event of the page, after which the pictures and sounds of a call are played again. */
export const RESUME_CALL = 'resumeVideoCall';

export const isInCall = (): boolean => currentCall.id !== '';

/** The user has taken a call in its notification. */
export async function acceptVideoCallMessage(payload: PushPayload, services: Services): Promise<void> {
  const accepting = await import('./entry/accept-call');
  await accepting.acceptVideoCallMessage(payload, services);
}

/** Something has arrived in a conversation. Answers whether it was the end of the call that the user is in. */
export async function closeEndedCall(payload: PushPayload, { viewService }: Services): Promise<boolean> {
  if (!viewService.isBound(videoCallView)) return false;
  // It brings its own code for that: no file has to come, whatever the line does by now.
  const call = viewService.getViewModel(videoCallView) as CallViewModel;
  return (await call.onNews?.(payload)) ?? false;
}
