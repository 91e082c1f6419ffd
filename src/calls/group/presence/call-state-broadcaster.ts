import type { RealtimeDatabase } from '../../../platform/realtime-database';
import { RawService } from '../../../toolkit';
import type { CallState, CallStateRecord, StreamState } from './call-state';

interface PresenceEvents {
  peercallstate: { peerId: string; callState: CallState };
  peerstreamstate: { peerId: string; streamState: StreamState };
}

/** Announces to the other participants whether the user is in the call, and whether the microphone and camera are on.
 *  Receives the same announcements from them. */
export class CallStateBroadcaster extends RawService<PresenceEvents> {
  readonly #endings: (() => void)[] = [];
  #isOver = false;

  constructor(
    private readonly database: RealtimeDatabase,
    private readonly callId: string,
    private readonly peerId: string,
    otherPeers: string[],
  ) {
    super();
    // Deferred, so that the creator can bind its handlers first: the database reports existing values as soon as it is
    // asked to listen.
    queueMicrotask(() => this.#listen(otherPeers));
  }

  enterCall(): Promise<void> {
    return this.setCallState(true);
  }

  leaveCall(): Promise<void> {
    return this.setCallState(false);
  }

  setCallState(inCall: boolean): Promise<void> {
    return this.#write({ sender: this.peerId, broadcast: 'callstate', message: { inCall, timestamp: Date.now() } });
  }

  broadcastStreamState({ audio, video }: Pick<StreamState, 'audio' | 'video'>): Promise<void> {
    const message = { audio, video, timestamp: Date.now() };
    return this.#write({ sender: this.peerId, broadcast: 'streamstate', message });
  }

  dispose(): void {
    this.#isOver = true;
    for (const end of this.#endings.splice(0)) end();
  }

  #listen(otherPeers: string[]): void {
    const places = otherPeers.flatMap((peerId) => [
      { peerId, kind: 'callstate' },
      { peerId, kind: 'streamstate' },
    ]);
    for (const { peerId, kind } of this.#isOver ? [] : places) {
      const read = (value: unknown) => this.#read(peerId, value as CallStateRecord | null);
      this.#endings.push(this.database.onValue(`${this.callId}/${peerId}/${kind}`, read));
    }
  }

  #read(peerId: string, record: CallStateRecord | null): void {
    // Every participant can write to the path of `peerId`, but only that participant's own records count.
    if (!record?.message || record.sender !== peerId || peerId === this.peerId) return;
    if (record.broadcast === 'callstate') this.trigger('peercallstate', { peerId, callState: record.message });
    if (record.broadcast === 'streamstate') this.trigger('peerstreamstate', { peerId, streamState: record.message });
  }

  async #write(record: CallStateRecord): Promise<void> {
    try {
      await this.database.set(`${this.callId}/${this.peerId}/${record.broadcast}`, record);
    } catch (error) {
      console.error('The others could not be told:', error);
    }
  }
}
