import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';

/** Functions for calls in a conversation. They are missing until the feature for calls is loaded. */
export interface CallEntry {
  /** True while the page is in a call, even if the call belongs to another conversation. */
  readonly isInCall?: boolean;
  joinVideoCall(card: PreparedMessage, isAudio?: boolean): void;
}

export const callEntryOf = (thread: PatientThreadViewModel): CallEntry | undefined =>
  (thread as { videoCallReceiver?: CallEntry }).videoCallReceiver;

/** Returns false for old web views that don't support calls. */
export const canMakeCalls = (): boolean => 'RTCPeerConnection' in globalThis;
