import type { RealtimeDatabase } from '../../platform/realtime-database';

/** Parts of a call that its signalling uses. */
export interface CallParty {
  readonly callId: string;
  readonly database: RealtimeDatabase;
  readonly callClosed: boolean;
  /** Stream with the user's microphone, and with the camera or the shared screen. */
  readonly sentStream?: MediaStream;
  /** Creates a connection that reports the doctor's audio and video to the call. */
  createConnection(): RTCPeerConnection;
  /** Closes a connection and removes its listeners. */
  dropConnection(pc: RTCPeerConnection): void;
  /** Updates the screen when the connection to the doctor is established (`isConnected` is true) or lost. */
  setWaitingIndicators(isConnected: boolean): void;
  /** Called when the doctor's side has announced that it leaves. The call then needn't show "Reconnecting". */
  onDoctorLeft(): void;
  logMethod(name: string): void;
  logError(error: unknown): void;
}

/** Connection to the doctor's side. Each version of the signalling has its own class for it. After a failure, that
 *  class connects again. */
export interface CallConnection {
  /** Current connection, even while it is still being established. */
  readonly pc?: RTCPeerConnection;
  /** Called when the user's microphone and camera are open. */
  onOwnMedia(stream: MediaStream): void;
  /** Called when the connection to the database, which carries the signalling, is established or lost. */
  setOnline(isOnline: boolean): void;
  /** Called when audio or video of the doctor has arrived. */
  onRemoteMedia?(stream: MediaStream): void;
  /** Ends the connection for good. `isTaken` is true if the patient continues on another device. The doctor then gets
   *  no message that the patient has left. */
  end(isTaken?: boolean): void;
}

/** Adds the user's tracks to the connection `pc`. The empty stream `group` only gives them a common id. Because of this
 *  id, they arrive together, as one stream, on the doctor's side. */
export function addStream(pc: RTCPeerConnection, stream: MediaStream): void {
  const group = new MediaStream();
  for (const track of stream.getTracks()) pc.addTrack(track, group);
}

/** Returns the fingerprint of the doctor's side. It changes when that side restarts and needs a new connection. */
const fingerprintOf = (description?: RTCSessionDescriptionInit | null): string | undefined =>
  /^a=fingerprint:.*/m.exec(description?.sdp ?? '')?.[0];

/** Returns whether `pc` must be replaced before the doctor's `offer` is applied. */
export function needsNewConnection(
  pc: RTCPeerConnection | undefined,
  offer: RTCSessionDescriptionInit,
  /** true once this side has made an offer, even while the browser is still applying it */
  hasOffered: boolean,
): boolean {
  if (!pc) return false;
  const { currentRemoteDescription: earlier } = pc;
  // If `pc` has already received a description from the doctor's side, `pc` is replaced only if the doctor's side has
  // created a new connection. The new offer then has another fingerprint. If `pc` hasn't received a description yet,
  // `pc` is replaced if this side has already made an offer. Otherwise `pc` would have to withdraw its own offer, and
  // the doctor's video would then not appear.
  return earlier ? fingerprintOf(earlier) !== fingerprintOf(offer) : hasOffered;
}
