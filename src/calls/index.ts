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

/** Name of the event on `document` that makes the audio and video of a running call play again, in case the browser
 *  has paused them. */
export const RESUME_CALL = 'resumeVideoCall';

export const isInCall = (): boolean => currentCall.id !== '';

/** Joins a call that the user has accepted in its notification. */
export async function acceptVideoCallMessage(payload: PushPayload, services: Services): Promise<void> {
  const accepting = await import('./entry/accept-call');
  await accepting.acceptVideoCallMessage(payload, services);
}

/** Handles a new message in a conversation. Resolves with true if it has ended or
 *  replaced the call that the user is in. */
export async function closeEndedCall(payload: PushPayload, { viewService }: Services): Promise<boolean> {
  if (!viewService.isBound(videoCallView)) return false;
  // Doesn't import any code here, because loading it could fail on a bad connection during the call.
  const call = viewService.getViewModel(videoCallView) as CallViewModel;
  return (await call.onNews?.(payload)) ?? false;
}
