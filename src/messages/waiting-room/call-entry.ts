import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';

/** What calls bring to a conversation. Until they are there nothing leads into one. */
export interface CallEntry {
  /** The page is in a call, which may be another conversation's. */
  readonly isInCall?: boolean;
  joinVideoCall(card: PreparedMessage, isAudio?: boolean): void;
}

export const callEntryOf = (thread: PatientThreadViewModel): CallEntry | undefined =>
  (thread as { videoCallReceiver?: CallEntry }).videoCallReceiver;

/** Some web views of old phones can't. */
export const canMakeCalls = (): boolean => 'RTCPeerConnection' in globalThis;
