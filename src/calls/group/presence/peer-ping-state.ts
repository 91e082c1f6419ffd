import type { RealtimeDatabase } from '../../../platform/realtime-database';
import { pingPlace } from './network-monitor';

/** Time of another participant's last ping. */
export class PeerPingState {
  /** Time by this device's clock, because the sender's clock may be wrong. */
  timestamp = 0;
  #last?: number;
  readonly dispose: () => void;

  constructor(database: RealtimeDatabase, callId: string, peerId: string) {
    this.dispose = database.onValue(pingPlace(callId, peerId), (value) => {
      const { ping = 0 } = (value ?? {}) as { ping?: number };
      // The first value may be an hour old, so only later ones count as a ping.
      if (this.#last !== undefined && ping) this.timestamp = Date.now();
      this.#last = ping;
    });
  }
}
