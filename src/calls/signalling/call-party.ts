import type { RealtimeDatabase } from '../../platform/realtime-database';

/** What the way to the doctor's side needs of the call. */
export interface CallParty {
  readonly callId: string;
  readonly database: RealtimeDatabase;
  readonly callClosed: boolean;
  /** the user's microphone, and the camera or the screen */
  readonly sentStream?: MediaStream;
  /** A new connection that tells the call of the doctor's picture and sound. */
  createConnection(): RTCPeerConnection;
  /** Its connection is given up: nobody hears of it again. */
  dropConnection(pc: RTCPeerConnection): void;
  /** true: the two see and hear each other */
  setWaitingIndicators(isConnected: boolean): void;
  /** They have said so: nothing is wrong with the connection. */
  onDoctorLeft(): void;
  logMethod(name: string): void;
  logError(error: unknown): void;
}

/** One way of finding the doctor's side, and of finding it again. */
export interface CallConnection {
  /** the connection that stands or is being made */
  readonly pc?: RTCPeerConnection;
  /** The user's microphone and camera are there. */
  onOwnMedia(stream: MediaStream): void;
  /** The line to the database stands, or is lost. */
  setOnline(isOnline: boolean): void;
  /** The doctor's picture or sound has arrived. */
  onRemoteMedia?(stream: MediaStream): void;
  /** `isTaken`: the patient goes on with another device, so the doctor doesn't hear that they leave. */
  end(isTaken?: boolean): void;
}

/** All tracks belong to one stream on the doctor's side. */
export function addStream(pc: RTCPeerConnection, stream: MediaStream): void {
  const group = new MediaStream();
  for (const track of stream.getTracks()) pc.addTrack(track, group);
}

const fingerprintOf = (description?: RTCSessionDescriptionInit | null): string | undefined =>
  /^a=fingerprint:.*/m.exec(description?.sdp ?? '')?.[0];

/** Some offers need a new connection. After a first own offer that was taken back, browsers don't tell when the doctor's
 *  picture begins; and when the doctor's side has begun anew, Firefox would go on waiting for the one before. */
export function needsNewConnection(
  pc: RTCPeerConnection | undefined,
  offer: RTCSessionDescriptionInit,
  /** also when the browser hasn't taken the own offer in yet */
  hasOffered: boolean,
): boolean {
  if (!pc) return false;
  const { currentRemoteDescription: earlier } = pc;
  return earlier ? fingerprintOf(earlier) !== fingerprintOf(offer) : hasOffered;
}
