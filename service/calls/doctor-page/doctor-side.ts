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

/** The doctor's application at its end of a call. */
export abstract class DoctorSide {
  protected pc!: RTCPeerConnection;
  /** of the patient's connection: each new one has another */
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

  /** A patient whose connection failed comes with a new one, and the doctor's is of no use then. */
  protected async take(description: RTCSessionDescriptionInit): Promise<void> {
    const session = sessionOf(description);
    if (description.type === 'offer') {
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

  /** Nobody waits for it: one can name a host that has to be looked up. */
  protected add(candidate: RTCIceCandidateInit): void {
    if (!this.pc.remoteDescription) this.#candidates.push(candidate);
    // One of an older connection is no use.
    else this.pc.addIceCandidate(candidate).catch(() => {});
  }

  protected get hasOffered(): boolean {
    return this.pc.signalingState === 'have-local-offer';
  }

  /** The patient's connection is another one than before. */
  protected isNewSession(description: RTCSessionDescriptionInit): boolean {
    return this.#session !== undefined && sessionOf(description) !== this.#session;
  }

  /** An offer that came at the same time as the doctor's own. A later connection of the patient's counts again. */
  protected ignore(description: RTCSessionDescriptionInit): void {
    this.#session = sessionOf(description);
  }
}

const sessionOf = ({ sdp }: RTCSessionDescriptionInit): string | undefined => /^o=\S+ (\S+)/m.exec(sdp!)?.[1];
