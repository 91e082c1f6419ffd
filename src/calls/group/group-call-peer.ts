import { markRaw } from 'vue';
import type { AvatarItem } from './avatar-item';
import type { CallState, StreamState } from './presence/call-state';
import type { NetworkMonitor } from './presence/network-monitor';
import type { StatMonitor } from './presence/stat-monitor';

const FRESH_PING = 5000;
/** A picture that stands still for longer is of somebody who has gone. */
const FRESH_PICTURE = 10_000;

/** What is known of another participant. */
export class GroupCallPeer {
  audioStream?: MediaStream;
  videoStream?: MediaStream;
  audioTrackId?: string;
  /** the media server's name for their video */
  videoConsumerId?: string;
  /** when their video was last seen arriving */
  hasVideoTimestamp = 0;
  streamState?: StreamState;
  callState?: CallState;
  statMonitor?: Pick<StatMonitor, 'audioTrackStats' | 'videoTrackStats'>;
  networkMonitor?: Pick<NetworkMonitor, 'isOnline' | 'peerStates'>;

  constructor(
    readonly peerId: string,
    readonly avatar: AvatarItem,
  ) {
    markRaw(this);
  }

  /** Whoever vanished hasn't said so: what arrives of them tells whether they are there. */
  isConnected(now = Date.now()): boolean {
    if (this.networkMonitor && !this.networkMonitor.isOnline) return false;
    if (this.callState?.inCall === false) return false;
    return this.#isHeard(now) || this.#isSeen(now);
  }

  /** When the last picture of them arrived; 0: none does. Many browsers call a track alive whose pictures have stopped. */
  lastPicture(now: number): number {
    const track = this.videoStream?.getVideoTracks()[0];
    if (!track || track.muted) return 0;
    return this.statMonitor ? (this.statMonitor.videoTrackStats.get(track.id)?.timestamp ?? 0) : now;
  }

  dispose(): void {
    this.networkMonitor = undefined;
  }

  #isHeard(now: number): boolean {
    const track = this.audioStream?.getAudioTracks()[0];
    if (!track) return false;
    if (track.muted) return this.streamState?.audio === false && this.#hasFreshPing(now);
    if (!this.statMonitor) return true;
    const levels = this.statMonitor.audioTrackStats.get(track.id)?.data ?? [];
    return levels.some((level) => level > 0) || this.#hasFreshPing(now);
  }

  #isSeen(now: number): boolean {
    if (this.videoStream && this.streamState?.video === false) return this.#hasFreshPing(now);
    return now - this.lastPicture(now) < FRESH_PICTURE;
  }

  #hasFreshPing(now: number): boolean {
    if (!this.networkMonitor) return true;
    const ping = this.networkMonitor.peerStates.get(this.peerId)?.timestamp;
    return ping !== undefined && now - ping < FRESH_PING;
  }
}
