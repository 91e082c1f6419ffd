import { ObservableObject } from '../../toolkit';
import { type AvatarItem, SPEAKING } from './avatar-item';
import type { GroupCallPeer } from './group-call-peer';

/** State of the large video: it is shown, or there is a reason why not. */
export const MainState = {
  video: 0,
  left: 1,
  cameraOff: 2,
  lost: 4,
  nobody: 8,
} as const;

type State = (typeof MainState)[keyof typeof MainState];

/** Milliseconds without a new video frame after which a participant's connection counts as lost. */
const LOST_AFTER = 5000;
/** Milliseconds without a new video frame after which another participant is shown in the large video, in place of the
 *  one whose connection is lost. */
const REPLACED_AFTER = 10_000;
/** Least time in milliseconds between two changes to a louder participant, so that the large video doesn't jump. */
const CHANGE_EVERY = 5000;
/** Milliseconds after which an audio level is too old to show who is speaking. */
const LEVEL_LIFE = 3000;

/** Requests to the media server to start or stop sending a participant's video. */
export interface VideoSource {
  resumeConsumer(participantId: string, consumerId: string): Promise<unknown>;
  pauseConsumer(participantId: string, consumerId: string): Promise<unknown>;
}

/** Chooses the large video of a group call: the participant picked by the user, otherwise the loudest
 *  one. A second participant is shown small. */
export class GroupVideos extends ObservableObject<{ shown: { peerId: string } }> {
  mainPeerId?: string = undefined;
  secondaryPeerId?: string = undefined;
  mainPeerState: State = MainState.nobody;
  /** Stream of the large video; `secondaryStream` is that of the small one. */
  mainStream?: MediaStream = undefined;
  secondaryStream?: MediaStream = undefined;
  /** Number of other participants who are connected. */
  connectedCount = 0;
  /** Time at which the large video last went to a louder participant. */
  mainVideoChangeTimestamp = 0;
  /** Participants with the large and the small video. The media server sends no other videos. */
  readonly #sent = new Set<GroupCallPeer>();
  #isInSight = true;

  constructor(
    private readonly connections: ReadonlyMap<string, GroupCallPeer>,
    private readonly source: VideoSource,
  ) {
    super();
  }

  get mainAvatar(): AvatarItem | undefined {
    return this.#peer(this.mainPeerId)?.avatar;
  }

  get secondaryAvatar(): AvatarItem | undefined {
    return this.#peer(this.secondaryPeerId)?.avatar;
  }

  consumeVideo(peerId?: string): void {
    const peer = this.#peer(peerId);
    if (!peer?.videoStream || !peer.videoConsumerId) return;
    if (peer.peerId === this.mainPeerId) {
      this.mainStream = peer.videoStream;
      this.#believe(peer);
    } else if (peer.peerId === this.secondaryPeerId) this.secondaryStream = peer.videoStream;
    else return;
    this.#sent.add(peer);
    if (this.#isInSight) this.#ask('resumeConsumer', peer);
    this.trigger('shown', { peerId: peer.peerId });
  }

  /** Handles a participant's message that they have left, or that their camera is on or off. */
  onPresence(peer: GroupCallPeer): void {
    const hasLeft = peer.callState?.inCall === false;
    if (hasLeft) peer.avatar.show(false);
    if (peer.peerId === this.secondaryPeerId && hasLeft) this.secondaryStream = undefined;
    if (peer.peerId !== this.mainPeerId) return;
    if (hasLeft) this.mainPeerState = MainState.left;
    else if (peer.streamState) this.#believe(peer);
  }

  /** Checks who is still connected, and chooses the large and the small video again. Called each second. */
  onCheckVideo(now = Date.now()): void {
    const connected = [...this.connections.values()].filter((peer) => this.#look(peer, now));
    this.connectedCount = connected.length;
    if (connected.length < 2) for (const { avatar } of this.connections.values()) avatar.selected = false;
    if (connected.length) this.#fillPlaces(connected, now);
    else this.#showNobody(now);
    if (connected.length > 1) this.#showLoudest(connected, now);
    this.#followLine(connected);
    this.#stopUnseen();
  }

  /** Makes a participant's video large. Choosing the same one again returns to the automatic choice. */
  select(peerId: string): void {
    const clicked = this.#peer(peerId);
    if (!clicked) return;
    for (const { avatar } of this.connections.values()) avatar.selected = avatar.peerId === peerId && !avatar.selected;
    if (peerId !== this.mainPeerId) this.#promote(clicked, this.mainPeerId);
  }

  /** Pauses all videos while the call is out of sight, and resumes them afterwards. */
  setInSight(isInSight: boolean): void {
    if (isInSight === this.#isInSight) return;
    this.#isInSight = isInSight;
    for (const peer of this.#sent) this.#ask(isInSight ? 'resumeConsumer' : 'pauseConsumer', peer);
  }

  /** Removes both the large and the small video. */
  clear(): void {
    this.#sent.clear();
    this.#setMain(undefined);
    this.#setSecondary(undefined);
    this.connectedCount = 0;
  }

  #look(peer: GroupCallPeer, now: number): boolean {
    const isConnected = peer.isConnected(now);
    peer.avatar.show(isConnected);
    const isCameraOff = isConnected && peer.streamState?.video === false;
    const isAwaited = this.#isInSight && this.#sent.has(peer) && !isCameraOff;
    peer.hasVideoTimestamp = isAwaited ? Math.max(peer.hasVideoTimestamp, peer.lastPicture(now)) : now;
    peer.avatar.videoLost = now - peer.hasVideoTimestamp > LOST_AFTER;
    return isConnected;
  }

  #showNobody(now: number): void {
    const isExplained = this.mainPeerState === MainState.left || this.mainPeerState === MainState.lost;
    const main = this.#peer(this.mainPeerId);
    if (isExplained && main && now - main.hasVideoTimestamp <= LOST_AFTER) return;
    this.mainPeerState = MainState.nobody;
    if (!isExplained) this.#setSecondary(undefined);
  }

  /** Chooses another participant for the large or the small video when the one shown there is gone. */
  #fillPlaces(connected: GroupCallPeer[], now: number): void {
    const main = this.#peer(this.mainPeerId);
    const others = connected.filter((peer) => peer.videoConsumerId && peer !== main);
    const next = others.find(({ peerId }) => peerId === this.secondaryPeerId) ?? others[0];
    if (main && (connected.includes(main) || now - main.hasVideoTimestamp <= REPLACED_AFTER)) {
      if (next?.peerId === this.secondaryPeerId) return;
      // Nobody is in the small video, or the participant there is no longer connected or has no video. Another
      // participant with a video takes the place, even without having spoken. If there is none, the small video becomes
      // empty.
      this.#setSecondary(next?.peerId);
      this.consumeVideo(next?.peerId);
    } else if (next) this.#promote(next, others.find((peer) => peer !== next)?.peerId);
    else if (main) this.#setMain(undefined);
  }

  /** Updates `mainPeerState` when the main participant loses the connection or is back. */
  #followLine(connected: GroupCallPeer[]): void {
    const main = this.#peer(this.mainPeerId);
    if (!main) return;
    if (!main.avatar.videoLost) {
      if (connected.includes(main) && this.mainPeerState > MainState.cameraOff) this.#followCamera(main);
    } else if (this.mainPeerState === MainState.video) this.mainPeerState = MainState.lost;
  }

  #showLoudest(connected: GroupCallPeer[], now: number): void {
    if (connected.some(({ avatar }) => avatar.selected)) return;
    if (now - this.mainVideoChangeTimestamp <= CHANGE_EVERY) return;
    const main = connected.find(({ peerId }) => peerId === this.mainPeerId);
    let loudest = main;
    for (const peer of connected) {
      const { audioLevel, audioLevelTimestamp } = peer.avatar;
      if (peer === main || !peer.videoConsumerId || now - audioLevelTimestamp >= LEVEL_LIFE) continue;
      if (audioLevel > SPEAKING && audioLevel > (loudest?.avatar.audioLevel ?? 0)) loudest = peer;
    }
    if (!loudest || loudest === main) return;
    this.#promote(loudest, main?.peerId);
    this.mainVideoChangeTimestamp = now;
  }

  /** Makes a participant's video large, and another one's small. */
  #promote(peer: GroupCallPeer, secondaryPeerId?: string): void {
    this.#setMain(peer.peerId);
    this.#setSecondary(secondaryPeerId);
    this.#stopUnseen();
    this.consumeVideo(secondaryPeerId);
    this.consumeVideo(peer.peerId);
  }

  #setMain(peerId: string | undefined): void {
    this.mainPeerId = peerId;
    this.mainStream = undefined;
    const peer = this.#peer(peerId);
    if (peer) this.#followCamera(peer);
    else this.mainPeerState = MainState.nobody;
  }

  #setSecondary(peerId: string | undefined): void {
    this.secondaryPeerId = peerId;
    this.secondaryStream = undefined;
  }

  /** Shows whether the main participant's camera is on, except while the connection to that participant is lost. */
  #believe(main: GroupCallPeer): void {
    if (this.mainPeerState < MainState.lost) this.#followCamera(main);
  }

  #followCamera({ streamState, videoStream }: GroupCallPeer): void {
    const isSeen = Boolean(videoStream) && streamState?.video !== false;
    this.mainPeerState = isSeen ? MainState.video : MainState.cameraOff;
  }

  /** Asks the media server to stop sending videos that the screen no longer shows. */
  #stopUnseen(): void {
    for (const peer of this.#sent) {
      if (peer.peerId === this.mainPeerId || peer.peerId === this.secondaryPeerId) continue;
      this.#sent.delete(peer);
      this.#ask('pauseConsumer', peer);
    }
  }

  #ask(request: keyof VideoSource, { peerId, videoConsumerId }: GroupCallPeer): void {
    if (!videoConsumerId) return;
    this.source[request](peerId, videoConsumerId).catch((error) => console.error('Video of a participant:', error));
  }

  #peer(peerId: string | undefined): GroupCallPeer | undefined {
    return peerId === undefined ? undefined : this.connections.get(peerId);
  }
}
