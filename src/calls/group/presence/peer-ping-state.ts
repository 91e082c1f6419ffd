import type { RealtimeDatabase } from '../../../platform/realtime-database';
import { pingPlace } from './network-monitor';

/** When another participant last said that they are there. */
export class PeerPingState {
  /** the other's clock; 0: not yet */
  timestamp = 0;
  readonly dispose: () => void;

  constructor(database: RealtimeDatabase, callId: string, peerId: string) {
    this.dispose = database.onValue(pingPlace(callId, peerId), (value) => {
      const { ping } = (value ?? {}) as { ping?: number };
      if (ping) this.timestamp = ping;
    });
  }
}
