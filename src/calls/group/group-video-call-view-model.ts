import { markRaw, watch } from 'vue';
import { config } from '../../config';
import { texts } from '../../localization';
import type { GroupChatDetails } from '../../messages';
import { setLoudspeaker } from '../../platform/native-shell/loudspeaker';
import { repeatSound } from '../../platform/native-shell/repeat-sound';
import type { Services } from '../../shell/services';
import { type CallFacts, CallViewModel } from '../screen/call-view-model';
import { AvatarItem } from './avatar-item';
import GroupCall from './GroupCall.vue';
import { GroupCallLine, type LineOptions } from './group-call-line';
import { GroupCallPeer } from './group-call-peer';
import { GroupVideos, MainState } from './group-videos';
import type { PeerConsumers } from './media-server/media-session';

export interface GroupCallFacts extends CallFacts, Pick<LineOptions, 'database' | 'device' | 'myId'> {
  groupChatDetails: Pick<GroupChatDetails, 'allOthers' | 'otherAvatars'>;
}

const CHECK_EVERY = 1000;
const ROUTE_DELAY = 3000;

/** View model of a call with the other members of a group conversation. */
export class GroupVideoCallViewModel extends CallViewModel {
  readonly screen = markRaw(GroupCall);
  /** All other members, in the order of the group. */
  readonly avatars: AvatarItem[];
  /** Avatars to show while nobody else is in the call. */
  readonly waitingAvatars: GroupChatDetails['otherAvatars'];
  readonly videos: GroupVideos;

  readonly #connections = new Map<string, GroupCallPeer>();
  readonly #line: GroupCallLine;
  #stopDialTone?: () => void;

  constructor(services: Services, facts: GroupCallFacts) {
    super(services, facts);
    const { database, device, callId, groupChatDetails, isAudioCall, myId } = facts;
    // If the user takes part on behalf of a family member, `myId` is the id of that member, who must not appear among
    // the other participants.
    for (const participant of groupChatDetails.allOthers) {
      const { participantId } = participant;
      if (participantId === myId || this.#connections.has(participantId)) continue;
      this.#connections.set(participantId, new GroupCallPeer(participantId, new AvatarItem(participant)));
    }
    this.avatars = [...this.#connections.values()].map(({ avatar }) => avatar);
    this.waitingAvatars = groupChatDetails.otherAvatars;
    const otherPeers = [...this.#connections.keys()];
    const isOn = { audio: !this.isMuted, video: this.isCameraActive };
    this.#line = new GroupCallLine({ database, device, callId, myId, otherPeers, isOn, isVideoCall: !isAudioCall });
    this.videos = new GroupVideos(markRaw(this.#connections), this.#line.mediaServer);
    for (const peer of this.#connections.values()) Object.assign(peer, this.#monitors());
    if (isAudioCall && config.dialToneAudioSrc) this.#stopDialTone = repeatSound(config.dialToneAudioSrc);
    this.#listen();
    this.#followSight();
    this.track(() => {
      const timer = setInterval(() => this.videos.onCheckVideo(), CHECK_EVERY);
      return () => clearInterval(timer);
    });
    // Deferred, because the code that creates this view model must show it before the call starts.
    queueMicrotask(() => void this.#startCall(facts));
  }

  /** True while the screen shows the members that the user is waiting for. */
  get showOtherParty(): boolean {
    return this.videos.connectedCount === 0 && this.videos.mainPeerState === MainState.nobody;
  }

  /** True when at least two others are in the call, so that the user can choose whom to see large. */
  get showAvatars(): boolean {
    return this.avatars.filter(({ visible }) => visible).length > 1;
  }

  get isCallRunning(): boolean {
    return !this.showOtherParty;
  }

  override get isGathering(): boolean {
    return this.isCallRunning;
  }

  onSelectPeer(peerId: string): void {
    if (!this.isAudioCall) this.videos.select(peerId);
  }

  toggleSpeaker(): void {
    this.isSpeakerActive = !this.isSpeakerActive;
    this.#applyRoute();
  }

  protected get firstStatus(): string {
    return texts.waitCallMessage;
  }

  protected endCall(): void {
    this.#stopDialTone?.();
    this.#line.dispose(this.isTaken);
    this.videos.clear();
    for (const peer of this.#connections.values()) {
      peer.avatar.audioStream = undefined;
      peer.dispose();
    }
    this.#connections.clear();
  }

  protected tellSwitched(kind: 'audio' | 'video', isOn: boolean): void {
    if (kind === 'audio') this.#line.toggleMicrophone(isOn);
    else this.#line.toggleCamera(isOn);
  }

  protected onReopened(track: MediaStreamTrack): void {
    void this.#line.replaceTrack(track);
  }

  #monitors(): Pick<GroupCallPeer, 'networkMonitor' | 'statMonitor'> {
    const { networkMonitor, statMonitor } = this.#line;
    return { networkMonitor, statMonitor };
  }

  #listen(): void {
    const line = this.#line;
    line.bind('received', ({ peerConsumers }) => this.#consumePeers(peerConsumers));
    line.networkMonitor.bind('connectionstate', ({ isOnline }) => this.followLine(isOnline));
    line.bind('offline', () => {
      this.isReconnecting = this.connectionEstablished;
      this.#forgetEverybody();
    });
    line.bind('way', ({ isFound }) => {
      this.isReconnecting = !isFound;
    });
    line.bind('failed', ({ error }) => void this.onNoMedia(error));
    line.bind('peercallstate', ({ peerId, callState }) => {
      const peer = this.#connections.get(peerId);
      if (!peer) return;
      peer.callState = callState;
      this.videos.onPresence(peer);
    });
    line.bind('peerstreamstate', ({ peerId, streamState }) => {
      const peer = this.#connections.get(peerId);
      if (!peer) return;
      peer.streamState = streamState;
      peer.avatar.audioMuted = !streamState.audio;
      peer.avatar.videoMuted = !streamState.video;
      this.videos.onPresence(peer);
    });
    line.bind('trackaudiolevel', ({ audioTrackId, audioLevel }) => {
      const peer = [...this.#connections.values()].find((one) => one.audioTrackId === audioTrackId);
      if (peer) Object.assign(peer.avatar, { audioLevel, audioLevelTimestamp: Date.now() });
    });
    const shown = new WeakSet<MediaStream>();
    this.videos.bind('shown', ({ peerId }) => {
      const { videoStream } = this.#connections.get(peerId)!;
      // Skips a video that isn't new, because the event also comes when a video changes between large and small.
      if (!videoStream || shown.has(videoStream)) return;
      shown.add(videoStream);
      this.#onMedia();
    });
  }

  /** Pauses the videos while the call is minimized or the page is hidden: on a phone they cost data and battery. */
  #followSight(): void {
    const tell = () => this.videos.setInSight(!this.isMinimized && !document.hidden);
    this.track(() => {
      watch(() => this.isMinimized, tell);
    });
    this.track(() => {
      document.addEventListener('visibilitychange', tell);
      return () => document.removeEventListener('visibilitychange', tell);
    });
  }

  async #startCall({ callId, database, myId }: GroupCallFacts): Promise<void> {
    try {
      const stream = await this.openMedia();
      if (!stream) return;
      this.takeCall(database, `${callId}/${myId}/device`);
      this.#line.start(stream.getAudioTracks()[0]!, stream.getVideoTracks()[0]);
    } catch (error) {
      await this.onNoMedia(error);
    }
  }

  protected override async onNoMedia(error: unknown): Promise<void> {
    if (this.callClosed) return;
    console.error(error);
    this.#stopDialTone?.();
    await super.onNoMedia(error);
  }

  #consumePeers(peerConsumers: PeerConsumers): void {
    for (const [peerId, consumers] of Object.entries(peerConsumers)) {
      const peer = this.#connections.get(peerId);
      if (!peer) continue;
      for (const { consumerId, track } of Object.values(consumers)) {
        const stream = new MediaStream([track]);
        if (track.kind === 'video') {
          Object.assign(peer, { videoConsumerId: consumerId, videoStream: stream });
          this.videos.consumeVideo(peerId);
        } else {
          Object.assign(peer, { audioTrackId: track.id, audioStream: stream });
          peer.avatar.audioStream = stream;
          this.#onMedia();
        }
      }
    }
  }

  /** Handles a new sound or video of a participant. The first one starts the call's timer. */
  #onMedia(): void {
    this.#stopDialTone?.();
    // A phone resets its audio output when a sound begins, so the user's choice of loudspeaker is applied after that.
    setTimeout(() => this.callClosed || this.#applyRoute(), ROUTE_DELAY);
    this.trigger('videoConnectionEstablished', { callId: this.callId });
    if (this.connectionEstablished) return;
    this.connectionEstablished = true;
    this.startTimer();
  }

  /** Resets what is known of the participants when the connection to the database is lost. Once it is back, those who
   *  are still in the call are reported again. */
  #forgetEverybody(): void {
    this.videos.clear();
    for (const peer of this.#connections.values()) {
      peer.callState = peer.streamState = undefined;
      peer.avatar.show(false);
      peer.avatar.audioMuted = peer.avatar.videoMuted = false;
    }
  }

  #applyRoute(): void {
    setLoudspeaker(this.isSpeakerActive);
  }
}
