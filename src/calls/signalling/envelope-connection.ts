import { addStream, type CallConnection, type CallParty, needsNewConnection } from './call-party';
import { preferVideoCodec } from './prefer-video-codec';
import type { SignalEnvelopes, SignalPayload } from './signal-envelopes';
import type { SignalServer } from './signal-server';
import { TrackMonitor } from './track-monitor';

/** Times in milliseconds. The first offer is sent after `FIRST_OFFER`. If there is no answer, the offer is repeated
 *  after `RETRY`, and each further pause is longer than the previous one by `RETRY_GROWTH`, up to `LONGEST_RETRY`. */
const [FIRST_OFFER, RETRY, RETRY_GROWTH, LONGEST_RETRY] = [1000, 2900, 3000, 15_000];
/** After a connection has failed, a new one is made after `REST` milliseconds. A new connection counts as failed if it
 *  isn't established `FIRST_CONNECTING` milliseconds after the offer was answered. An established connection that has
 *  to connect again counts as failed after `CONNECTING` milliseconds. */
const [REST, CONNECTING, FIRST_CONNECTING] = [1000, 6000, 15_000];
const FAILED = ['failed', 'disconnected', 'closed'];

export interface EnvelopeCall extends CallParty {
  useVP8: boolean;
  readonly isCameraActive: boolean;
  /** True if this phone's web view can't make offers. The doctor's side then has to make them. */
  readonly leavesOffers: boolean;
}

/** Signalling of version 1: the patient's side repeats its offer until the doctor's side answers. A connection that
 *  fails is closed and replaced by a new one. */
export class EnvelopeConnection implements CallConnection {
  pc?: RTCPeerConnection;
  readonly #monitor = new TrackMonitor(this);
  #isOnline = false;
  #isOver = false;
  #stream?: MediaStream;

  /** True if an offer was made on this connection. After that, only the same offer may be sent again. */
  #hasOffered = false;
  #waitsForAnswer = false;
  #retryCount = 0;
  #answerTimer?: ReturnType<typeof setTimeout>;
  #firstOffer?: ReturnType<typeof setTimeout>;

  /** True if the session descriptions of both sides are applied. */
  #hasShakenHands = false;
  #candidates: RTCIceCandidateInit[] = [];
  #isNegotiating = false;
  #tryReconnect = false;
  #reconnectOnNegotiate = false;

  /** True after a connection was closed, until the pause before the next one is over. */
  #isResting = false;
  #restTimer?: ReturnType<typeof setTimeout>;
  #wasConnected = false;
  #connectingTimer?: ReturnType<typeof setTimeout>;
  /** False while this side already reconnects, so that a request to reconnect from the doctor's side is ignored. */
  #isFresh = true;

  constructor(
    private readonly call: EnvelopeCall,
    private readonly envelopes: Pick<SignalEnvelopes, 'send'>,
    /** Tells the doctor's side that the patient has joined or left; all other messages go through `envelopes`. */
    private readonly server: Pick<SignalServer, 'start' | 'stop' | 'signalCallClosed' | 'dispose'>,
  ) {
    this.#connect();
  }

  onOwnMedia(stream: MediaStream): void {
    this.#stream = stream;
    if (this.pc) this.#addOwnMedia();
    this.#firstOffer = setTimeout(() => this.#tryShowOtherVideo(), FIRST_OFFER);
  }

  setOnline(isOnline: boolean): void {
    this.#isOnline = isOnline;
    if (isOnline) {
      this.#rebuild();
      this.server.start();
    } else this.server.stop();
  }

  onRemoteMedia(stream: MediaStream): void {
    this.#isFresh = true;
    for (const track of stream.getTracks()) this.#monitor.startMonitor(track);
  }

  end(isTaken = false): void {
    this.#isOver = true;
    for (const timer of [this.#firstOffer, this.#restTimer]) clearTimeout(timer);
    this.#monitor.dispose();
    this.#drop();
    if (!isTaken) this.server.signalCallClosed().catch((error) => console.error(error));
    this.server.dispose();
  }

  onMessage(payload: SignalPayload): void {
    if (payload.ice) void this.#onCandidate(payload.ice);
    else if (payload.sdp) {
      this.call.useVP8 ||= Boolean(payload.useVP8);
      if (payload.sdp.type === 'offer') {
        this.#tryReconnect = Boolean(payload.tryReconnect);
        void this.#onOffer(payload.sdp);
      } else void this.#onAnswer(payload.sdp);
    } else if (payload.reconnect) {
      if (this.#isFresh) this.#tryShowOtherVideo();
    } else if (payload.reconnectOnNegotiate) this.#reconnectOnNegotiate = true;
    else if (payload.showOtherVideo) void this.#offer();
    else if (payload.terminateConnection) {
      this.terminateConnection();
      this.call.onDoctorLeft();
    }
  }

  /** Closes the connection. After a pause, the application opens a new one, as soon as it can reach the online database
   *  through which both sides of the call exchange their messages. */
  terminateConnection(): void {
    if (this.#isResting || this.#isOver) return;
    this.#isResting = true;
    this.#isFresh = false;
    this.call.setWaitingIndicators(false);
    this.#drop();
    this.#restTimer = setTimeout(() => {
      this.#isResting = false;
      this.#rebuild();
    }, REST);
  }

  #rebuild(): void {
    if (!this.#isOnline || this.#isResting || this.#isOver || this.pc) return;
    this.#connect();
    if (this.#stream && this.#addOwnMedia()) this.#tryShowOtherVideo();
  }

  #connect(): void {
    const { call } = this;
    const pc = call.createConnection();
    this.pc = pc;
    pc.onicecandidate = ({ candidate }) => {
      if (candidate) void this.envelopes.send({ ice: candidate.toJSON() });
    };
    pc.onnegotiationneeded = () => void this.#negotiate(pc);
    pc.onconnectionstatechange = () => this.#onConnectionState(pc.connectionState);
    pc.oniceconnectionstatechange = () => {
      if (FAILED.includes(pc.iceConnectionState)) this.terminateConnection();
    };
    pc.onsignalingstatechange = () => {
      this.#isNegotiating = pc.signalingState !== 'stable';
    };
  }

  #onConnectionState(state: RTCPeerConnectionState): void {
    if (state === 'connected') {
      this.#wasConnected = true;
      this.#endPatience();
    } else if (state === 'connecting' && this.#wasConnected && !this.#connectingTimer) {
      this.#wasConnected = false;
      this.#connectWithin(CONNECTING);
    }
  }

  #connectWithin(time: number): void {
    this.#endPatience();
    this.#connectingTimer = setTimeout(() => this.terminateConnection(), time);
  }

  #endPatience(): void {
    clearTimeout(this.#connectingTimer);
    this.#connectingTimer = undefined;
  }

  #addOwnMedia(): boolean {
    const { call, pc } = this;
    try {
      addStream(pc!, call.sentStream ?? this.#stream!);
      return true;
    } catch (error) {
      this.#fail(error);
      return false;
    }
  }

  #tryShowOtherVideo(): void {
    const { isCameraActive, leavesOffers } = this.call;
    if (!leavesOffers) {
      void this.#offer();
      return;
    }
    void this.envelopes.send({ showOtherVideo: true, isCameraActive });
    if (!this.#hasShakenHands) this.#repeat(() => this.#tryShowOtherVideo());
  }

  /** Repeats a message after a growing delay (backoff): a doctor who joins later hasn't received the earlier ones. */
  #repeat(say: () => void): void {
    const delay = Math.min(RETRY + RETRY_GROWTH * this.#retryCount, LONGEST_RETRY);
    clearTimeout(this.#answerTimer);
    this.#answerTimer = setTimeout(() => {
      this.#retryCount++;
      say();
    }, delay);
  }

  async #offer(tryReconnect = false): Promise<void> {
    const { call, pc } = this;
    if (!isOpen(pc) || this.#hasOffered) return;
    this.#hasOffered = true;
    try {
      await pc.setLocalDescription(this.#withCodec(await pc.createOffer()));
      if (pc !== this.pc) return;
      this.#waitsForAnswer = true;
      await this.#sendDescription(pc, { tryReconnect });
    } catch (error) {
      if (pc === this.pc) this.#fail(error);
      return;
    }
    if (pc !== this.pc || !this.#waitsForAnswer) return;
    this.#repeat(() => {
      this.#hasOffered = false;
      void this.#offer(tryReconnect);
    });
    call.logMethod('showOtherVideo');
  }

  async #onOffer(description: RTCSessionDescriptionInit): Promise<void> {
    if (needsNewConnection(this.pc, description, this.#hasOffered)) {
      this.#drop();
      this.#connect();
      if (this.#stream) this.#addOwnMedia();
    }
    const { pc } = this;
    if (!isOpen(pc)) return;
    try {
      await pc.setRemoteDescription(description);
      await pc.setLocalDescription(this.#withCodec(await pc.createAnswer()));
      this.#stopOffering();
      void this.#sendDescription(pc);
      await this.#shakeHands(pc);
    } catch (error) {
      if (pc === this.pc) this.#fail(error);
    }
  }

  async #onAnswer(description: RTCSessionDescriptionInit): Promise<void> {
    const { pc } = this;
    this.#stopOffering();
    // A slow doctor's side also answers the repeated offers. Only its first answer is applied.
    if (!isOpen(pc) || pc.signalingState !== 'have-local-offer') return;
    try {
      await pc.setRemoteDescription(description);
      await this.#shakeHands(pc);
    } catch (error) {
      if (pc === this.pc) this.#fail(error);
    }
  }

  #stopOffering(): void {
    clearTimeout(this.#answerTimer);
    this.#retryCount = 0;
    this.#waitsForAnswer = false;
  }

  /** Applies the ICE candidates that have arrived early, in their order. Later ones are then applied directly. */
  async #shakeHands(pc: RTCPeerConnection): Promise<void> {
    while (pc === this.pc && this.#candidates.length) await add(pc, this.#candidates.shift()!);
    if (pc !== this.pc) return;
    this.#hasShakenHands = true;
    // Needs a time-out: ICE candidates of the doctor can get lost, because they aren't stored. The connection would
    // then wait for them for ever.
    if (pc.connectionState !== 'connected') this.#connectWithin(FIRST_CONNECTING);
  }

  async #onCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    const { pc } = this;
    if (!isOpen(pc)) return;
    if (this.#hasShakenHands) await add(pc, candidate);
    else this.#candidates.push(candidate);
  }

  async #negotiate(pc: RTCPeerConnection): Promise<void> {
    if (this.#isNegotiating || pc.signalingState !== 'stable') return;
    this.#isNegotiating = true;
    const { isCameraActive, leavesOffers } = this.call;
    const isUp = pc.connectionState === 'connected' && ['connected', 'completed'].includes(pc.iceConnectionState);
    if (isUp) {
      this.#candidates = [];
      await this.#offer(true);
    } else if (this.#tryReconnect) {
      this.#tryReconnect = false;
      if (leavesOffers) void this.envelopes.send({ reconnectOnNegotiate: true });
    } else if (this.#reconnectOnNegotiate) {
      this.#reconnectOnNegotiate = false;
      void this.envelopes.send({ showOtherVideo: true, isCameraActive });
    } else return;
    this.#isNegotiating = false;
  }

  #sendDescription(pc: RTCPeerConnection, more: SignalPayload = {}): Promise<void> {
    const { isCameraActive, useVP8 } = this.call;
    const { sdp, type } = pc.localDescription!;
    return this.envelopes.send({ sdp: { type, sdp }, ...more, useVP8, isCameraActive });
  }

  #withCodec({ sdp, type }: RTCSessionDescriptionInit): RTCSessionDescriptionInit {
    return { type, sdp: this.call.useVP8 ? preferVideoCodec(sdp!, 'video', 'VP8/90000') : sdp };
  }

  #fail(error: unknown): void {
    this.call.logError(error);
    this.terminateConnection();
  }

  #drop(): void {
    const { pc } = this;
    this.pc = undefined;
    this.#stopOffering();
    this.#endPatience();
    this.#wasConnected = false;
    this.#hasOffered = false;
    this.#hasShakenHands = false;
    this.#isNegotiating = false;
    this.#candidates = [];
    if (pc) this.call.dropConnection(pc);
  }
}

const isOpen = (pc?: RTCPeerConnection): pc is RTCPeerConnection => Boolean(pc && pc.iceConnectionState !== 'closed');

/** Ignores a candidate that can't be added, because any other one may work. */
const add = (pc: RTCPeerConnection, candidate: RTCIceCandidateInit): Promise<void> =>
  pc.addIceCandidate(candidate).catch(() => {});
