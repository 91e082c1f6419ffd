import type { RealtimeDatabase } from '../../../platform/realtime-database';
import { pingPlace } from './network-monitor';

/** When another participant last said that they are there. */
export class PeerPingState {
  /** By the own clock, as the other's may be wrong; 0: not yet. */
  timestamp = 0;
  #last?: number;
  readonly dispose: () => void;

  constructor(database: RealtimeDatabase, callId: string, peerId: string) {
    this.dispose = database.onValue(pingPlace(callId, peerId), (value) => {
      const { ping = 0 } = (value ?? {}) as { ping?: number };
      // What stands there at first may be left over from an hour ago.
      if (this.#last !== undefined && ping) this.timestamp = Date.now();
      this.#last = ping;
    });
  }
}
