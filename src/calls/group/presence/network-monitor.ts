import type { RealtimeDatabase } from '../../../platform/realtime-database';
import { RawService } from '../../../toolkit';
import { PeerPingState } from './peer-ping-state';

const PING_EVERY = 1000;

export const pingPlace = (callId: string, participantId: string): string => `${callId}/${participantId}/timestamp`;

/** Watches the connection to the database, and writes a ping each second so that the
 *  others know that the user is still there. */
export class NetworkMonitor extends RawService<{ connectionstate: { isOnline: boolean } }> {
  isOnline = false;
  readonly peerStates = new Map<string, PeerPingState>();
  readonly #timer: ReturnType<typeof setInterval>;
  #stopListening?: () => void;
  #isOver = false;

  constructor(
    private readonly database: RealtimeDatabase,
    private readonly callId: string,
    private readonly myId: string,
    otherPeers: string[],
  ) {
    super();
    for (const peerId of otherPeers) this.peerStates.set(peerId, new PeerPingState(database, callId, peerId));
    this.#timer = setInterval(() => this.#ping(), PING_EVERY);
    // Deferred, so that the creator can bind its handler first: the database may report its first state already during
    // the call of `onConnection`.
    queueMicrotask(() => {
      if (this.#isOver) return;
      this.#stopListening = database.onConnection((isOnline) => {
        this.isOnline = isOnline;
        this.trigger('connectionstate', { isOnline });
      });
    });
  }

  dispose(): void {
    this.#isOver = true;
    clearInterval(this.#timer);
    this.#stopListening?.();
    for (const state of this.peerStates.values()) state.dispose();
    this.peerStates.clear();
  }

  #ping(): void {
    if (!this.isOnline) return;
    this.database
      .set(pingPlace(this.callId, this.myId), { ping: Date.now() })
      .catch((error) => console.error('The sign of life could not be written:', error));
  }
}
