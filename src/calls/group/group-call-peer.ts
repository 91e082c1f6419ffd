import { markRaw } from 'vue';
import type { AvatarItem } from './avatar-item';
import type { CallState, StreamState } from './presence/call-state';
import type { NetworkMonitor } from './presence/network-monitor';
import type { StatMonitor } from './presence/stat-monitor';

const FRESH_PING = 5000;
/** Milliseconds after which a video without new frames no longer proves that the participant is there. */
const FRESH_PICTURE = 10_000;

/** Another participant of a group call: their tracks, their announced state, and whether they are still connected. */
export class GroupCallPeer {
  audioStream?: MediaStream;
  videoStream?: MediaStream;
  audioTrackId?: string;
  /** Id of this participant's video at the media server. */
  videoConsumerId?: string;
  /** Last time at which a video frame arrived or none was expected, for example because the camera was off. */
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

  /** Returns whether the participant is still in the call. Participants who leave on purpose say so, but those who lose
   *  their connection can't. Participants therefore count as connected only if sound, video or a ping has arrived from
   *  them recently. */
  isConnected(now = Date.now()): boolean {
    if (this.networkMonitor && !this.networkMonitor.isOnline) return false;
    if (this.callState?.inCall === false) return false;
    return this.#isHeard(now) || this.#isSeen(now);
  }

  /** Returns the time of the last video frame, or 0 without video. If frames aren't measured, returns `now`. */
  lastPicture(now: number): number {
    const track = this.videoStream?.getVideoTracks()[0];
    if (!track || track.muted) return 0;
    // Returns the time of the last frame, because in many browsers `muted` stays false when the frames stop.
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
