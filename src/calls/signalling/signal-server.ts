import type { RealtimeDatabase } from '../../platform/realtime-database';
import { RawService } from '../../toolkit';

/** What one side leaves for the other. `msg` is JSON text. */
interface SignalRecord {
  msg: string;
  type: string;
  msgIdx: number;
  /** the writer's clock */
  timestamp: number;
}

interface SignalEvents {
  /** It stays stored until the listener acknowledges it. */
  sdp: RTCSessionDescriptionInit;
  icecandidate: RTCIceCandidateInit;
  callclosed: object;
  messageversion: { version: 2 };
}

/** counts on through all calls of the page */
let written = 0;

/** Carries what two sides of a call have to tell each other before they are connected. Each writes in a branch of its own
 *  and removes what it has read in the other's. */
export class SignalServer extends RawService<SignalEvents> {
  started = false;
  /** The other side has written since the start or the last `reset`. */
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

  /** Candidates belong to a description, so they wait until the first one was handled. */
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

  /** The description was handled. A newer one that stands in its place by now has its own turn. */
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

  /** One that stays is read again, and does no harm then. */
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

/** Nothing for an empty place and for what isn't readable. Where a list stands, its first record counts. */
function read<Message>(value: unknown): Message | undefined {
  if (typeof value !== 'object' || value === null) return;
  const record = ('msg' in value ? value : Object.values(value)[0]) as Partial<SignalRecord> | null;
  try {
    return JSON.parse(record?.msg ?? 'null') ?? undefined;
  } catch {
    return;
  }
}
