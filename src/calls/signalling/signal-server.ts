import type { RealtimeDatabase } from '../../platform/realtime-database';
import { RawService } from '../../toolkit';

/** Record that one side of a call stores for the other. `msg` is JSON. */
interface SignalRecord {
  msg: string;
  type: string;
  msgIdx: number;
  /** Time by the writer's clock. */
  timestamp: number;
}

interface SignalEvents {
  /** Session description. It stays in the database until the listener calls `acknowledge`. */
  sdp: RTCSessionDescriptionInit;
  icecandidate: RTCIceCandidateInit;
  callclosed: object;
  messageversion: { version: 2 };
}

/** Number of signalling records that this page has written so far, for all calls together. */
let written = 0;

/** Exchanges messages with the doctor's side to establish the connection of a call (signalling version 2). */
export class SignalServer extends RawService<SignalEvents> {
  started = false;
  /** True if the other side has written something since the start or the last `reset`. */
  initialized = false;
  #isAnnounced = false;
  readonly #input: string;
  readonly #output: string;
  #endings: (() => void)[] = [];
  #hearsCandidates = false;
  #newest?: RTCSessionDescriptionInit;

  constructor(
    private readonly database: RealtimeDatabase,
    callId: string,
    private readonly log: (...words: unknown[]) => void = () => {},
  ) {
    super();
    this.#input = `video-v2/${callId}/md`;
    this.#output = `video-v2/${callId}/vemora`;
  }

  start(): void {
    if (this.started) return;
    this.started = true;
    this.#endings.push(
      this.database.onValue(`${this.#input}/sdp`, (value) => this.#onDescription(value)),
      this.database.onValue(`${this.#input}/callclosed`, (value) => this.#onCallClosed(value)),
    );
    if (this.#isAnnounced) return;
    this.#isAnnounced = true;
    this.#write('init', 'init', { initialized: true }).catch((error) => console.error(error));
  }

  /** Begins to read ICE candidates. Call this after the first session description was handled, because candidates
   *  belong to a description. */
  startListenIceCandidates(): void {
    if (this.#hearsCandidates || !this.started) return;
    this.#hearsCandidates = true;
    this.log('signalling startListenIceCandidates');
    this.#endings.push(this.database.onChildAdded(`${this.#input}/ice`, (value, key) => this.#onCandidate(value, key)));
  }

  stop(): void {
    this.started = false;
    this.#hearsCandidates = false;
    for (const end of this.#endings.splice(0)) end();
  }

  reset(): void {
    this.log('signalling reset');
    this.stop();
    this.initialized = false;
    this.start();
  }

  dispose(): void {
    this.stop();
    for (const event of ['sdp', 'icecandidate', 'callclosed', 'messageversion'] as const) this.unbind(event);
  }

  /** Removes a handled session description from the database, unless a newer one has replaced it there. */
  async acknowledge(description: RTCSessionDescriptionInit): Promise<void> {
    if (this.#newest === description) await this.database.remove(`${this.#input}/sdp`);
  }

  signalDescription(description: RTCSessionDescriptionInit): Promise<void> {
    this.log('signalDescription', description);
    const { type, sdp } = description;
    return this.#write('sdp', type, { type, sdp });
  }

  async signalIceCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    this.log('signalIceCandidate', candidate);
    await this.database.push(`${this.#output}/ice`, recordOf('ice', candidate));
  }

  signalCallClosed(): Promise<void> {
    this.log('signalCallClosed');
    return this.#write('callclosed', 'callclosed', { closed: true });
  }

  #write(place: string, type: string, message: object): Promise<void> {
    return this.database.set(`${this.#output}/${place}`, recordOf(type, message));
  }

  #onDescription(value: unknown): void {
    const description = read<RTCSessionDescriptionInit>(value);
    if (!description) return;
    this.#newest = description;
    this.#greet();
    this.log('triggering sdp', description);
    this.trigger('sdp', description);
  }

  #onCandidate(value: unknown, key: string): void {
    const candidate = read<RTCIceCandidateInit>(value);
    if (!candidate) return;
    void this.#remove(`ice/${key}`);
    this.#greet();
    this.trigger('icecandidate', candidate);
  }

  #onCallClosed(value: unknown): void {
    const closed = read<object>(value);
    if (!closed) return;
    void this.#remove('callclosed');
    this.trigger('callclosed', closed);
  }

  /** Removes a record that was read. If that fails, the record is read again later, which does no harm. */
  #remove(place: string): Promise<void> {
    return this.database.remove(`${this.#input}/${place}`).catch((error) => console.error(error));
  }

  #greet(): void {
    if (this.initialized) return;
    this.initialized = true;
    this.trigger('messageversion', { version: 2 });
  }
}

const recordOf = (type: string, message: object): SignalRecord => ({
  msg: JSON.stringify(message),
  type,
  msgIdx: ++written,
  timestamp: Date.now(),
});

/** Returns the message in a record, or undefined if it is missing or not readable. Of
 *  a list of records, the first one counts. */
function read<Message>(value: unknown): Message | undefined {
  if (typeof value !== 'object' || value === null) return;
  const record = ('msg' in value ? value : Object.values(value)[0]) as Partial<SignalRecord> | null;
  try {
    return JSON.parse(record?.msg ?? 'null') ?? undefined;
  } catch {
    return;
  }
}
