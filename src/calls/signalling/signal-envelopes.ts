import type { RealtimeDatabase } from '../../platform/realtime-database';

/** One kind of message each; the first that is there counts, in this order. */
export interface SignalPayload {
  ice?: RTCIceCandidateInit;
  sdp?: RTCSessionDescriptionInit;
  /** make an offer, unless the connection was given up since the last picture */
  reconnect?: true;
  /** answer the next need to negotiate with `showOtherVideo` */
  reconnectOnNegotiate?: true;
  /** make an offer */
  showOtherVideo?: true;
  terminateConnection?: true;
  toggleCamera?: true;
  isCameraActive?: boolean;
  useVP8?: boolean;
  /** of an offer: the connection stood before */
  tryReconnect?: boolean;
}

/** Throws messages to whoever listens at that moment: each is removed as soon as it was written. */
export class SignalEnvelopes {
  #end?: () => void;

  constructor(
    private readonly database: RealtimeDatabase,
    private readonly callId: string,
    /** tells this page's messages from the doctor's */
    private readonly myId: string,
    private readonly onMessage: (payload: SignalPayload) => void,
  ) {}

  start(): void {
    this.#end ??= this.database.onChildAdded(this.callId, (value) => this.#read(value));
  }

  /** Resolves when it is out. Nothing is sent before the start, and a failure only goes to the console: what matters is
   *  sent again. */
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
