import { addStream, type CallConnection, type CallParty, needsNewConnection } from './call-party';
import type { SignalServer } from './signal-server';

/** Time-out in milliseconds for establishing a connection. */
const PATIENCE = 10_000;

/** Signalling of version 2: if both sides make an offer at the same time, this side withdraws its own. */
export class PoliteConnection implements CallConnection {
  pc?: RTCPeerConnection;
  #isOnline = false;
  #makingOffer = false;
  /** True once the last offer is stored, so that the doctor can answer it. An answer that arrives earlier belongs to an
   *  older offer. */
  #isOfferKnown = false;
  #hasBeenConnected = false;
  #restart?: ReturnType<typeof setTimeout>;
  /** Queue in which session descriptions are handled one after the other. */
  #handled: Promise<void> = Promise.resolve();
  /** Last session description that couldn't be applied. */
  #refused?: string;
  #isOver = false;

  constructor(
    private readonly call: CallParty,
    private readonly server: SignalServer,
    /** Resets the screen when a connection is given up. */
    private readonly resetScreen: () => void,
  ) {
    server.bind('sdp', (description) => {
      this.#handled = this.#handled.then(() => this.#handle(description)).catch((error) => call.logError(error));
    });
    server.bind('icecandidate', (candidate) => void this.#addCandidate(candidate));
    server.bind('callclosed', () => this.#onOtherClosed());
  }

  onOwnMedia(): void {}

  setOnline(isOnline: boolean): void {
    this.#isOnline = isOnline;
    if (isOnline) {
      this.#drop();
      this.#connect();
      this.server.start();
    } else {
      this.#drop();
      this.#reset();
      this.server.stop();
    }
  }

  end(isTaken = false): void {
    this.#isOver = true;
    this.#drop();
    if (!isTaken) void this.server.signalCallClosed().catch((error) => console.error(error));
    this.server.dispose();
  }

  #connect(): void {
    const { call } = this;
    if (call.callClosed || this.#isOver) return;
    const pc = call.createConnection();
    this.pc = pc;
    pc.onicecandidate = ({ candidate }) => {
      if (candidate) this.server.signalIceCandidate(candidate.toJSON()).catch((error) => call.logError(error));
    };
    pc.onnegotiationneeded = () => void this.#offer(pc);
    pc.onconnectionstatechange = () => this.#judge(pc);
    pc.oniceconnectionstatechange = () => {
      const { iceConnectionState: state } = pc;
      this.#hasBeenConnected = true;
      call.setWaitingIndicators(state === 'connected' || state === 'completed');
      this.#judge(pc);
    };
    if (call.sentStream) addStream(pc, call.sentStream);
  }

  /** Replaces a lost connection at once, and a slow one after a time-out: browsers don't report every failure. */
  #judge(pc: RTCPeerConnection): void {
    const isOnItsWay = () =>
      ['connecting', 'disconnected'].includes(pc.connectionState) || pc.iceConnectionState === 'checking';
    clearTimeout(this.#restart);
    if (pc.connectionState === 'failed' || ['disconnected', 'failed'].includes(pc.iceConnectionState))
      this.#startAgain();
    else if (isOnItsWay()) this.#startAgainLater(isOnItsWay);
  }

  async #offer(pc: RTCPeerConnection): Promise<void> {
    if (this.#makingOffer) return;
    this.#makingOffer = true;
    try {
      const offer = await pc.createOffer({ iceRestart: true });
      if (pc !== this.pc || pc.signalingState !== 'stable') return;
      await pc.setLocalDescription(offer);
      if (pc !== this.pc) return;
      this.#isOfferKnown = false;
      this.server.signalDescription(pc.localDescription!).then(
        () => {
          if (pc === this.pc) this.#isOfferKnown = true;
        },
        (error) => this.call.logError(error),
      );
    } catch (error) {
      // Logs no error if the doctor's offer has come in meanwhile, because this side's offer isn't needed then.
      if (pc === this.pc && pc.signalingState === 'stable') this.call.logError(error);
    } finally {
      if (pc === this.pc) this.#makingOffer = false;
    }
  }

  async #handle(description: RTCSessionDescriptionInit): Promise<void> {
    const { call, server } = this;
    call.logMethod('handleSDP');
    const hasOffered = this.#makingOffer || this.pc?.signalingState === 'have-local-offer';
    if (description.type === 'offer' && needsNewConnection(this.pc, description, hasOffered)) {
      this.#drop();
      this.#connect();
    }
    const { pc } = this;
    if (!pc) return this.#isOver ? undefined : call.logError(new Error('No PC'));
    // An answer is applied only if this side is waiting for one and the database already contains its current offer.
    // Any other answer belongs to an older offer. It is only removed from the database, by `acknowledge`.
    const isAnswered = pc.signalingState === 'have-local-offer' && this.#isOfferKnown;
    if (description.type === 'answer' && !isAnswered) return server.acknowledge(description);
    try {
      if (description.type === 'offer' && pc.signalingState === 'have-local-offer')
        await Promise.all([pc.setLocalDescription({ type: 'rollback' }), pc.setRemoteDescription(description)]);
      else await pc.setRemoteDescription(description);
      if (description.type === 'offer') {
        await pc.setLocalDescription(await pc.createAnswer());
        await server.signalDescription(pc.localDescription!);
      }
      await server.acknowledge(description);
      server.startListenIceCandidates();
      this.#refused = undefined;
      // A connection that finds no route to try stays in the state "new" without any event, so it gets a time-out.
      const isWaiting = () => pc === this.pc && pc.connectionState === 'new';
      if (isWaiting()) this.#startAgainLater(isWaiting);
    } catch (error) {
      if (pc !== this.pc) return;
      call.logError(error);
      // If the same session description fails a second time, acknowledges it as if it had worked. This removes it from
      // the database. Otherwise the database would deliver it again, and the call would retry it for ever.
      if (this.#refused === description.sdp) await server.acknowledge(description);
      this.#refused = description.sdp;
      this.#startAgainLater(() => pc === this.pc, 0);
    }
  }

  async #addCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    const { pc } = this;
    if (!pc || pc.iceConnectionState === 'closed') return;
    try {
      await pc.addIceCandidate(candidate);
    } catch (error) {
      if (pc === this.pc) this.call.logError(error);
    }
  }

  /** Called when the doctor's side reports that the doctor has left. The call itself goes on until a message in the
   *  conversation ends it. */
  #onOtherClosed(): void {
    this.#reset();
    this.call.onDoctorLeft();
    this.#drop();
    this.server.reset();
  }

  #startAgainLater(isStillNeeded: () => boolean, delay = PATIENCE): void {
    clearTimeout(this.#restart);
    this.#restart = setTimeout(() => {
      if (isStillNeeded()) this.#startAgain();
    }, delay);
  }

  #startAgain(): void {
    this.#reset();
    this.#drop();
    this.server.reset();
    if (this.#isOnline) this.#connect();
  }

  #reset(): void {
    this.resetScreen();
    if (this.#hasBeenConnected) this.call.setWaitingIndicators(false);
  }

  #drop(): void {
    clearTimeout(this.#restart);
    const { pc } = this;
    this.pc = undefined;
    this.#makingOffer = false;
    this.#isOfferKnown = false;
    if (pc) this.call.dropConnection(pc);
  }
}
