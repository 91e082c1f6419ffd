import type { PushPayload } from '../shell/notifications/payloads';
import type { Services } from '../shell/services';

export type {
  CallCardFields,
  CallCustomData,
  CallIceServer,
  CallMessageFields,
  CallRecording,
} from './model/call-message';

/** The user has taken a call in its notification. */
export async function acceptVideoCallMessage(payload: PushPayload, services: Services): Promise<void> {
  const accepting = await import('./entry/accept-call');
  await accepting.acceptVideoCallMessage(payload, services);
}
