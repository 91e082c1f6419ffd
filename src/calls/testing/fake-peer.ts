/*
 * Stands in for the browser's media and connection classes, so that tests of calls need neither
 * devices nor a network. `fakeMedia` installs the fakes as globals. Each `FakePeer` created after
 * that adds itself to the shared list `FakePeer.all`, where a test finds it and drives it with
 * `become` and `receive`. Descriptions are checked against the signaling state and stored, but
 * never passed on to another peer.
 */
import { vi } from 'vitest';

/** Fake audio or video track. */
export class FakeTrack extends EventTarget {
  readonly id = crypto.randomUUID();
  enabled = true;
  muted = false;
  readyState = 'live';

  constructor(readonly kind: 'audio' | 'video') {
    super();
  }

  /**
   * As in a browser, no `ended` event follows.
   */
  stop(): void {
    this.readyState = 'ended';
  }
}

export class FakeStream {
  readonly id = crypto.randomUUID();

  constructor(private tracks: FakeTrack[] = []) {}

  /**
   * Returns a copy, so a caller can remove tracks while it loops over the result.
   */
  getTracks = () => [...this.tracks];
  getAudioTracks = () => this.tracks.filter(({ kind }) => kind === 'audio');
  getVideoTracks = () => this.tracks.filter(({ kind }) => kind === 'video');
  addTrack = (track: FakeTrack) => void this.tracks.push(track);
  removeTrack = (track: FakeTrack) => {
    this.tracks = this.tracks.filter((one) => one !== track);
  };
}

interface Description {
  type: string;
  sdp?: string;
}

/** Fake `RTCPeerConnection` without a network. Like a browser, it throws when an
 *  offer or answer comes in the wrong state. */
export class FakePeer extends EventTarget {
  static all: FakePeer[] = [];
  static get last(): FakePeer {
    return FakePeer.all.at(-1)!;
  }

  signalingState = 'stable';
  connectionState = 'new';
  iceConnectionState = 'new';
  localDescription: Description | null = null;
  currentRemoteDescription: Description | null = null;
  readonly candidates: unknown[] = [];
  readonly senders: { track: FakeTrack; replaceTrack(track: FakeTrack): Promise<void> }[] = [];
  ontrack?: ((event: object) => void) | null;
  onnegotiationneeded?: (() => void) | null;
  onconnectionstatechange?: (() => void) | null;
  oniceconnectionstatechange?: (() => void) | null;
  onsignalingstatechange?: (() => void) | null;

  constructor() {
    super();
    FakePeer.all.push(this);
  }

  addTrack(track: FakeTrack): void {
    // Only the first track asks for a negotiation. The microtask runs after the current
    // synchronous code, so tracks added together share one event. The state is read at that later
    // moment: if a remote offer has come in by then, the event is dropped.
    if (!this.senders.length) queueMicrotask(() => this.signalingState === 'stable' && this.onnegotiationneeded?.());
    const sender = {
      track,
      async replaceTrack(next: FakeTrack) {
        sender.track = next;
      },
    };
    this.senders.push(sender);
  }

  getSenders = () => this.senders;
  /**
   * The index tells a test whose offer it sees: the first peer after `fakeMedia` makes "offer of
   * 0".
   */
  createOffer = async () => ({ type: 'offer', sdp: `offer of ${FakePeer.all.indexOf(this)}` });
  createAnswer = async () => ({ type: 'answer', sdp: `answer of ${FakePeer.all.indexOf(this)}` });

  async setLocalDescription(description: Description): Promise<void> {
    const next = { offer: 'have-local-offer', answer: 'stable', rollback: 'stable' }[description.type]!;
    // States in which each type is accepted. An answer needs "have-remote-offer" and leads to
    // "stable"; without a remote offer it fails with "stable from stable".
    const allowed = {
      offer: ['stable', 'have-local-offer'],
      answer: ['have-remote-offer'],
      rollback: ['have-local-offer'],
    }[description.type]!;
    // Comes before the assignment, so a refused description leaves `localDescription` as it was.
    this.#move(allowed, next);
    this.localDescription = description;
  }

  async setRemoteDescription(description: Description): Promise<void> {
    // Lets a test provoke a failure. The signaling state stays unchanged.
    if (description.sdp === 'broken') throw new Error('broken');
    // While an own offer is pending, a remote one is refused, so the caller has to roll back
    // first.
    if (description.type === 'offer') this.#move(['stable'], 'have-remote-offer');
    else this.#move(['have-local-offer'], 'stable');
    this.currentRemoteDescription = description;
  }

  async addIceCandidate(candidate: unknown): Promise<void> {
    this.candidates.push(candidate);
  }

  close(): void {
    // Calls no handlers. Since no list of allowed states contains "closed", later descriptions are
    // refused.
    this.signalingState = this.connectionState = this.iceConnectionState = 'closed';
  }

  /** Simulates a change of the connection's state. */
  become(iceConnectionState: string, connectionState = iceConnectionState): void {
    Object.assign(this, { iceConnectionState, connectionState });
    this.oniceconnectionstatechange?.();
    this.onconnectionstatechange?.();
  }

  /** Simulates the arrival of the doctor's audio or video. */
  receive(kind: 'audio' | 'video', stream = new FakeStream()): FakeTrack {
    const track = new FakeTrack(kind);
    stream.addTrack(track);
    this.ontrack?.({ streams: [stream], track });
    track.dispatchEvent(new Event('unmute'));
    return track;
  }

  #move(allowed: string[], next: string): void {
    if (!allowed.includes(this.signalingState)) throw new Error(`${next} from ${this.signalingState}`);
    this.signalingState = next;
    this.onsignalingstatechange?.();
  }
}

/** Replaces the browser's connections, streams and devices with fakes. Returns the mock of `getUserMedia`. */
export function fakeMedia() {
  // Peers of earlier tests must go, or the indexes in the offers wouldn't start at 0.
  FakePeer.all = [];
  const open = vi.fn(async (wishes: { audio?: boolean; video?: boolean }) => {
    const kinds = (['audio', 'video'] as const).filter((kind) => wishes[kind]);
    return new FakeStream(kinds.map((kind) => new FakeTrack(kind)));
  });
  vi.stubGlobal('RTCPeerConnection', FakePeer);
  vi.stubGlobal('MediaStream', FakeStream);
  // Replaces the whole navigator: its other properties are undefined until `vi.unstubAllGlobals`
  // runs.
  vi.stubGlobal('navigator', { userAgent: '', mediaDevices: { getUserMedia: open } });
  return open;
}
