import type { RealtimeDatabase } from '../../../src/platform/realtime-database';

export interface DoctorCall {
  callId: string;
  database: RealtimeDatabase;
  /** the doctor's own picture and sound */
  stream: MediaStream;
  createConnection(): RTCPeerConnection;
  onPicture(stream: MediaStream): void;
  onState(state: string): void;
}

/** Doctor's side of a call. The subclasses implement the two versions of signalling. */
export abstract class DoctorSide {
  protected pc!: RTCPeerConnection;
  /** session id of the patient's connection, which changes with each new connection */
  #session?: string;
  #candidates: RTCIceCandidateInit[] = [];

  constructor(protected readonly call: DoctorCall) {}

  abstract start(): void;
  abstract leave(): Promise<void>;
  protected abstract send(description: RTCSessionDescription): void;
  protected abstract sendCandidate(candidate: RTCIceCandidate): void;

  protected connect(): void {
    this.pc?.close();
    const { onPicture, onState, stream } = this.call;
    const pc = this.call.createConnection();
    this.pc = pc;
    pc.onicecandidate = ({ candidate }) => candidate && this.sendCandidate(candidate);
    pc.ontrack = ({ streams }) => onPicture(streams[0]!);
    pc.onconnectionstatechange = () => onState(pc.connectionState);
    for (const track of stream.getTracks()) pc.addTrack(track, stream);
  }

  /** Handles an offer or an answer from the patient's browser. */
  protected async take(description: RTCSessionDescriptionInit): Promise<void> {
    const session = sessionOf(description);
    if (description.type === 'offer') {
      // The patient's browser has made a new connection, so this side needs a new one as well.
      if (this.#session && session !== this.#session) this.connect();
      this.#session = session;
    } else if (this.pc.signalingState !== 'have-local-offer') return;
    this.#session = session;
    const { pc } = this;
    await pc.setRemoteDescription(description);
    for (const candidate of this.#candidates.splice(0)) this.add(candidate);
    if (description.type === 'answer') return;
    await pc.setLocalDescription();
    this.send(pc.localDescription!);
  }

  /** Adds a network candidate without waiting for the result, because looking up its host name may take long. */
  protected add(candidate: RTCIceCandidateInit): void {
    if (!this.pc.remoteDescription) this.#candidates.push(candidate);
    // A candidate of an earlier connection is refused, which does no harm.
    else this.pc.addIceCandidate(candidate).catch(() => {});
  }

  protected get hasOffered(): boolean {
    return this.pc.signalingState === 'have-local-offer';
  }

  /** Returns whether a description belongs to a new connection of the patient. Returns `false` for the patient's first
   *  connection. */
  protected isNewSession(description: RTCSessionDescriptionInit): boolean {
    return this.#session !== undefined && sessionOf(description) !== this.#session;
  }

  /** Ignores a patient's offer, but stores its session id for `isNewSession`. */
  protected ignore(description: RTCSessionDescriptionInit): void {
    this.#session = sessionOf(description);
  }
}

const sessionOf = ({ sdp }: RTCSessionDescriptionInit): string | undefined => /^o=\S+ (\S+)/m.exec(sdp!)?.[1];
