import type { RealtimeDatabase } from '../../platform/realtime-database';

/** Message of signalling version 1. One field tells the kind of the message, such as `sdp` or `showOtherVideo`. The
 *  fields `isCameraActive`, `useVP8` and `tryReconnect` only add details. */
export interface SignalPayload {
  ice?: RTCIceCandidateInit;
  sdp?: RTCSessionDescriptionInit;
  /** Asks the receiver to connect again. */
  reconnect?: true;
  /** Asks the receiver to wait until its browser reports that the connection must be negotiated (`negotiationneeded`).
   *  The receiver then sends `showOtherVideo`, which asks the sender of this message to make the offer. */
  reconnectOnNegotiate?: true;
  /** Asks the receiver to make an offer. */
  showOtherVideo?: true;
  terminateConnection?: true;
  toggleCamera?: true;
  isCameraActive?: boolean;
  useVP8?: boolean;
  /** True if the offer changes a connection that is already established. */
  tryReconnect?: boolean;
}

/** Sends and receives messages of signalling version 1. They reach only a side that is listening at that moment. */
export class SignalEnvelopes {
  #end?: () => void;

  constructor(
    private readonly database: RealtimeDatabase,
    private readonly callId: string,
    /** Sender id that distinguishes this page's messages from the doctor's. */
    private readonly myId: string,
    private readonly onMessage: (payload: SignalPayload) => void,
  ) {}

  start(): void {
    this.#end ??= this.database.onChildAdded(this.callId, (value) => this.#read(value));
  }

  /** Resolves when the message was sent or has failed. A failure does no harm, because important messages are
   *  repeated. Sends nothing before `start`. */
  async send(payload: SignalPayload): Promise<void> {
    if (!this.#end) return;
    try {
      const envelope = { sender: this.myId, message: JSON.stringify(payload) };
      const key = await this.database.push(this.callId, envelope);
      await this.database.remove(`${this.callId}/${key}`);
    } catch (error) {
      console.error(error);
    }
  }

  stop(): void {
    this.#end?.();
    this.#end = undefined;
  }

  #read(value: unknown): void {
    const { message, sender } = (value ?? {}) as { message?: unknown; sender?: string };
    if (typeof message !== 'string' || sender === this.myId) return;
    let payload: SignalPayload | null;
    try {
      payload = JSON.parse(message);
    } catch {
      return;
    }
    if (payload) this.onMessage(payload);
  }
}
