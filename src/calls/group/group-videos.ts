import { ObservableObject } from '../../toolkit';
import { type AvatarItem, SPEAKING } from './avatar-item';
import type { GroupCallPeer } from './group-call-peer';

/** What the place of the large video shows. */
export const MainState = {
  video: 0,
  left: 1,
  cameraOff: 2,
  lost: 4,
  nobody: 8,
} as const;

type State = (typeof MainState)[keyof typeof MainState];

/** without a picture so long, the main participant has lost the line */
const LOST_AFTER = 5000;
/** and so long, another takes the place */
const REPLACED_AFTER = 10_000;
/** The large video doesn't jump between two who talk. */
const CHANGE_EVERY = 5000;
/** an older level says nothing */
const LEVEL_LIFE = 3000;

/** Asks the media server for the videos that are in sight, and for no others. */
export interface VideoSource {
  resumeConsumer(participantId: string, consumerId: string): Promise<unknown>;
  pauseConsumer(participantId: string, consumerId: string): Promise<unknown>;
}

/** Chooses whom a group call shows large and whom small: whoever the user picked, else whoever speaks. */
export class GroupVideos extends ObservableObject<{ shown: { peerId: string } }> {
  mainPeerId?: string = undefined;
  secondaryPeerId?: string = undefined;
  mainPeerState: State = MainState.nobody;
  /** in the large and in the small picture */
  mainStream?: MediaStream = undefined;
  secondaryStream?: MediaStream = undefined;
  /** how many of the others are there */
  connectedCount = 0;
  /** the last change that the user didn't ask for */
  mainVideoChangeTimestamp = 0;
  /** whose video the media server sends */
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

  /** Shows a participant's video when it has a place. The check gives places: whoever looks for a way to the others sends
   *  new tracks again and again, and nothing comes on them. */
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

  /** What somebody said of their camera, or that they have left. */
  onPresence(peer: GroupCallPeer): void {
    const hasLeft = peer.callState?.inCall === false;
    if (hasLeft) peer.avatar.show(false);
    if (peer.peerId === this.secondaryPeerId && hasLeft) this.secondaryStream = undefined;
    if (peer.peerId !== this.mainPeerId) return;
    if (hasLeft) this.mainPeerState = MainState.left;
    else if (peer.streamState) this.#believe(peer);
  }

  /** Each second. */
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

  /** The user wants to see somebody large, or no longer. */
  select(peerId: string): void {
    const clicked = this.#peer(peerId);
    if (!clicked) return;
    for (const { avatar } of this.connections.values()) avatar.selected = avatar.peerId === peerId && !avatar.selected;
    if (peerId !== this.mainPeerId) this.#promote(clicked, this.mainPeerId);
  }

  /** While the user is elsewhere no video needs to arrive. */
  setInSight(isInSight: boolean): void {
    if (isInSight === this.#isInSight) return;
    this.#isInSight = isInSight;
    for (const peer of this.#sent) this.#ask(isInSight ? 'resumeConsumer' : 'pauseConsumer', peer);
  }

  /** Nobody has a place any more. */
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

  /** Whoever has gone makes room for others. */
  #fillPlaces(connected: GroupCallPeer[], now: number): void {
    const main = this.#peer(this.mainPeerId);
    const others = connected.filter((peer) => peer.videoConsumerId && peer !== main);
    const next = others.find(({ peerId }) => peerId === this.secondaryPeerId) ?? others[0];
    if (main && (connected.includes(main) || now - main.hasVideoTimestamp <= REPLACED_AFTER)) {
      if (next?.peerId === this.secondaryPeerId) return;
      // Whoever was out of reach for a second has lost the small picture, and may be quiet.
      this.#setSecondary(next?.peerId);
      this.consumeVideo(next?.peerId);
    } else if (next) this.#promote(next, others.find((peer) => peer !== next)?.peerId);
    else if (main) this.#setMain(undefined);
  }

  /** Nobody announces that they lose the line, or have it again. */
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

  /** Large from now on, with another one in the small picture. */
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

  /** Whoever is out of reach goes on saying that all is switched on: there the check decides. */
  #believe(main: GroupCallPeer): void {
    if (this.mainPeerState < MainState.lost) this.#followCamera(main);
  }

  #followCamera({ streamState, videoStream }: GroupCallPeer): void {
    const isSeen = Boolean(videoStream) && streamState?.video !== false;
    this.mainPeerState = isSeen ? MainState.video : MainState.cameraOff;
  }

  /** What nobody sees needn't arrive. */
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
