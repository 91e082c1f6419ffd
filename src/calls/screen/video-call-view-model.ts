import { markRaw } from 'vue';
import { config } from '../../config';
import { texts } from '../../localization';
import { setLoudspeaker } from '../../platform/native-shell/loudspeaker';
import type { RealtimeDatabase } from '../../platform/realtime-database';
import type { Services } from '../../shell/services';
import { CallLogs } from '../log/call-logs';
import { awaitRemoteMedia } from '../media/remote-media-waiter';
import { ScreenSharing } from '../media/screen-sharing';
import type { CallIceServer } from '../model/call-message';
import type { CallConnection } from '../signalling/call-party';
import { EnvelopeConnection } from '../signalling/envelope-connection';
import { PoliteConnection } from '../signalling/polite-connection';
import { SignalEnvelopes, type SignalPayload } from '../signalling/signal-envelopes';
import { SignalServer } from '../signalling/signal-server';
import { type CallFacts, CallViewModel } from './call-view-model';
import VideoCall from './VideoCall.vue';

export interface VideoCallFacts extends CallFacts {
  iceServers?: CallIceServer[];
  useVP8?: boolean;
  /** Version of the signalling. */
  version?: 1 | 2;
  database: RealtimeDatabase;
}

/** Milliseconds for which the doctor's sound is muted at the start of a call, to prevent an echo. */
const SILENCE = 3000;
const LONGEST_WAIT = 8000;

/** View model of a call with one doctor. */
export class VideoCallViewModel extends CallViewModel {
  readonly screen = markRaw(VideoCall);
  /** True while a panel with the doctor's name and picture covers the video. */
  showOtherParty = true;
  isCallRunning = false;
  isOtherCameraActive = true;
  screenSharingVisable = false;
  screenSharingActive = false;
  otherStream?: MediaStream;
  isOtherSilent = true;
  useVP8: boolean;

  readonly database: RealtimeDatabase;
  readonly leavesOffers: boolean;
  readonly #configuration: RTCConfiguration;
  /** Logger for troubleshooting, present if the page was opened with "?debug". */
  readonly #debug?: (...words: unknown[]) => void;
  readonly #sharing: ScreenSharing;
  readonly #envelopes: SignalEnvelopes;
  readonly #connection: CallConnection;
  readonly #logs: CallLogs;
  /** While the call waits for the doctor's picture and sound, it listens to the tracks of the current connection. Each
   *  of these functions removes one such listener. */
  #waiting: (() => void)[] = [];
  #silence?: ReturnType<typeof setTimeout>;
  #patience?: ReturnType<typeof setTimeout>;

  constructor(services: Services, facts: VideoCallFacts) {
    super(services, facts);
    const { callId, database, iceServers, useVP8 = false, version = 1 } = facts;
    const { nativeShell, page, user } = services;
    if (page.query.includes('debug')) {
      this.#debug = (...words) => console.log(...words);
      Object.assign(globalThis, { __videoCall: this });
    }
    this.database = markRaw(database);
    this.useVP8 = useVP8;
    this.leavesOffers = nativeShell.isPresent && nativeShell.device.system === 'ios';
    this.#configuration = iceServers ? { iceServers: iceServers.map(serverOf) } : config.iceServersConfig;
    this.#logs = markRaw(new CallLogs(services, { callId, userId: user.id! }));
    this.#sharing = markRaw(new ScreenSharing((isActive) => this.#onScreenSharingChanged(isActive)));
    const myId = crypto.randomUUID();
    this.#envelopes = markRaw(new SignalEnvelopes(database, callId, myId, (payload) => this.#onMessage(payload)));
    const server = new SignalServer(database, callId, this.#debug);
    this.#connection = markRaw(
      version === 2
        ? new PoliteConnection(this, server, () => this.#resetScreen())
        : new EnvelopeConnection(this, this.#envelopes, server),
    );
    // Deferred, because the code that creates this view model must show it before the call starts.
    queueMicrotask(() => void this.#start());
  }

  get otherName(): string {
    return this.thread.otherName;
  }

  get otherInitials(): string {
    return this.thread.otherInitials;
  }

  /** Stream that the doctor receives: the user's microphone, and either the camera or the shared screen. */
  get sentStream(): MediaStream | undefined {
    const { track } = this.#sharing;
    if (!track || !this.selfStream) return this.selfStream;
    return new MediaStream([...this.selfStream.getAudioTracks(), track]);
  }

  toggleSpeaker(): void {
    this.isSpeakerActive = !this.isSpeakerActive;
    setLoudspeaker(this.isSpeakerActive);
  }

  async toggleScreenSharing(): Promise<void> {
    if (this.screenSharingActive) this.#sharing.stop();
    else await this.#sharing.start();
  }

  createConnection(): RTCPeerConnection {
    const pc = new RTCPeerConnection(this.#configuration);
    pc.ontrack = ({ streams: [stream], track }) => {
      if (stream) this.#waiting.push(awaitRemoteMedia(track, () => this.#establishVideoConnection(stream)));
    };
    this.#logs.watch(pc);
    return pc;
  }

  dropConnection(pc: RTCPeerConnection): void {
    this.#logs.unwatch();
    for (const end of this.#waiting.splice(0)) end();
    pc.ontrack = pc.onicecandidate = pc.onnegotiationneeded = null;
    pc.onconnectionstatechange = pc.oniceconnectionstatechange = pc.onsignalingstatechange = null;
    pc.close();
    // Removes the doctor's video. Otherwise, its last frame would look like video of the next connection.
    this.otherStream = undefined;
  }

  setWaitingIndicators(isConnected: boolean): void {
    if (isConnected !== this.isCallRunning) this.#setReconnecting(!isConnected);
    this.isCallRunning = isConnected;
    this.showOtherParty = this.isAudioCall || !isConnected || !this.isOtherCameraActive;
  }

  onDoctorLeft(): void {
    this.#setReconnecting(false);
  }

  logMethod(name: string): void {
    this.#logs.current?.logMethod(name);
  }

  logError(error: unknown): void {
    const { nativeShell, page, reports } = this.services;
    this.#debug?.(error);
    this.#logs.current?.logError(error);
    reports.trackError(error);
    if (page.query.includes('showErr')) void nativeShell.alert(String((error as Error)?.stack ?? error));
  }

  protected get firstStatus(): string {
    return this.isAudioCall ? texts.waitAudioCallMessage : texts.waitVideoCallMessage;
  }

  protected endCall(): void {
    if (!this.isTaken) void this.#envelopes.send({ terminateConnection: true });
    this.#envelopes.stop();
    clearTimeout(this.#silence);
    clearTimeout(this.#patience);
    this.#connection.end(this.isTaken);
    this.#sharing.end();
    this.#logs.dispose();
  }

  protected tellSwitched(kind: 'audio' | 'video', isOn: boolean): void {
    if (kind === 'video') void this.#envelopes.send({ toggleCamera: true, isCameraActive: isOn });
  }

  protected onReopened(track: MediaStreamTrack): void {
    if (track.kind === 'audio' || !this.screenSharingActive) this.#replaceTrack(track);
  }

  async #start(): Promise<void> {
    try {
      const stream = await this.openMedia();
      if (!stream) return;
      this.#connection.onOwnMedia(stream);
      this.#envelopes.start();
      this.takeCall(this.database, `video-v2/${this.callId}/vemora/device`);
      this.track(() =>
        this.database.onConnection((isOnline) => {
          this.followLine(isOnline);
          this.#connection.setOnline(isOnline);
          // Shows "Reconnecting" when the patient is online again, because the call begins to reconnect only then.
          if (isOnline && this.connectionEstablished && !this.isCallRunning) this.#setReconnecting(true);
        }),
      );
    } catch (error) {
      if (this.callClosed) return;
      this.logError(error);
      await this.onNoMedia(error);
    }
  }

  #establishVideoConnection(stream: MediaStream): void {
    this.logMethod('establishVideoConnection');
    this.#connection.onRemoteMedia?.(stream);
    this.trigger('videoConnectionEstablished', { callId: this.callId });
    this.otherStream = stream;
    this.#fixOutputs();
    this.setWaitingIndicators(true);
    if (this.connectionEstablished) return;
    this.connectionEstablished = true;
    this.startTimer();
    this.screenSharingVisable = !this.isAudioCall && ScreenSharing.isPossible;
  }

  /** Shows or hides "Reconnecting". It disappears after some time, because the doctor may simply have left. */
  #setReconnecting(isReconnecting: boolean): void {
    clearTimeout(this.#patience);
    this.isReconnecting = isReconnecting;
    if (isReconnecting)
      this.#patience = setTimeout(() => {
        this.isReconnecting = false;
      }, LONGEST_WAIT);
  }

  #fixOutputs(): void {
    this.media.enable('video', this.isCameraActive);
    clearTimeout(this.#silence);
    this.#silence = setTimeout(() => {
      this.media.enable('audio', !this.isMuted);
      this.isOtherSilent = false;
      // Applies the user's choice of loudspeaker again, because a phone resets it when the doctor's sound begins.
      setLoudspeaker(this.isSpeakerActive);
    }, SILENCE);
  }

  /** Handles a message of signalling version 1. In version 2, the doctor's side still uses such messages to report
   *  whether its camera is on. */
  #onMessage(payload: SignalPayload): void {
    this.#logs.current?.logSignalling(payload);
    const { isCameraActive, sdp, showOtherVideo, toggleCamera } = payload;
    if (!payload.ice && (sdp || showOtherVideo || toggleCamera)) this.isOtherCameraActive = Boolean(isCameraActive);
    const isOfCamera = toggleCamera && !payload.ice && !sdp && !showOtherVideo;
    if (isOfCamera) this.setWaitingIndicators(true);
    else if (this.#connection instanceof EnvelopeConnection) this.#connection.onMessage(payload);
  }

  #resetScreen(): void {
    // A user who is sharing the screen still needs the button that stops it.
    if (!this.screenSharingActive) this.screenSharingVisable = false;
  }

  #onScreenSharingChanged(isActive: boolean): void {
    this.screenSharingActive = isActive;
    this.#replaceTrack(isActive ? this.#sharing.track : this.selfStream?.getVideoTracks()[0]);
  }

  #replaceTrack(track: MediaStreamTrack | undefined): void {
    for (const sender of this.#connection.pc?.getSenders() ?? [])
      if (track && sender.track?.kind === track.kind)
        sender
          .replaceTrack(track)
          .catch((error) => console.error('The doctor has the sound or picture of before.', error));
  }
}

const serverOf = ({ credential, url: urls, username }: CallIceServer): RTCIceServer =>
  username ? { urls, username, credential } : { urls };
