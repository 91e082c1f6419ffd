import { type Component, markRaw, watch } from 'vue';
import { texts } from '../../localization';
import { checkVideoCallWarning, type ThreadRecord } from '../../messages';
import type { RealtimeDatabase } from '../../platform/realtime-database';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { endCurrentCall } from '../entry/current-call';
import { mediaProblemText } from '../media/open-own-media';
import { OwnMedia } from '../media/own-media';
import { takeCall } from '../signalling/newest-device';
import { videoCallView } from '../views';
import { elapsedText } from './call-clock';

/** State of the user's microphone, camera and loudspeaker. */
export interface OwnDevices {
  isMuted: boolean;
  isCameraActive: boolean;
  isSpeakerActive: boolean;
}

export interface CallFacts {
  callId: string;
  isAudioCall: boolean;
  /** Settings of the call that this call replaces, so that a muted microphone stays muted. */
  earlier?: OwnDevices;
  /** Conversation that the call belongs to. */
  thread: ThreadRecord;
}

export interface CallEvents {
  /** Triggered when audio or video of the others has arrived, for the first time or after a reconnect. */
  videoConnectionEstablished: { callId: string };
  callClosed: { callId: string; connected: boolean };
}

const WAITING_ROOM = '#waiting-room';
/** During a call, the participants' devices exchange messages through a shared online database. If the connection to it
 *  is lost, the user is notified only after this number of milliseconds, because it often comes back at once. */
const BLIP = 2000;

/** Base class for the view models of one-to-one and group calls. A call goes on while the user is elsewhere in the
 *  application. */
export abstract class CallViewModel extends ViewModel<CallEvents> implements OwnDevices {
  /** Component that the view of calls shows. */
  abstract readonly screen: Component;
  readonly callId: string;
  readonly isAudioCall: boolean;
  readonly thread: ThreadRecord;

  isMuted: boolean;
  isCameraActive: boolean;
  isSpeakerActive: boolean;
  selfStream?: MediaStream = undefined;
  /** True if the call goes on while the user is elsewhere in the application. */
  isMinimized = false;
  /** True once the call is being closed, and afterwards. */
  callClosed = false;
  connectionEstablished = false;
  /** True if the page may have missed a message that ends the call, for example while the call was being opened. */
  isBehind = true;
  /** Handles a notification about a new message. Resolves with true if that message has ended or replaced the call. */
  onNews?: (payload: PushPayload) => Promise<boolean>;
  /** True if the connection to the database is lost. The participants of a call find each other through this database,
   *  so nobody can be reached without it. */
  isOffline = false;
  /** True while the connection for audio and video is interrupted and being restored. */
  isReconnecting = false;
  isTimerRunning = false;
  timerText = '00:00';
  /** Set when the appointment is about to end: first the warning, later the alert. */
  timerWarning: { warning: true } | { alert: true } | null = null;
  /** True if the user has joined the call on another device. The call then ends on this one. */
  protected isTaken = false;
  protected readonly media: OwnMedia;
  readonly #isAgain: boolean;
  #wasShown = false;
  /** Closes the dialog that asks whether to leave the call. */
  #leaving?: AbortController;
  #offline?: ReturnType<typeof setTimeout>;
  #isOver = false;

  constructor(
    protected readonly services: Services,
    { callId, earlier, isAudioCall, thread }: CallFacts,
  ) {
    super();
    this.callId = callId;
    this.isAudioCall = isAudioCall;
    this.thread = thread;
    this.#isAgain = earlier !== undefined;
    this.isMuted = earlier?.isMuted ?? false;
    this.isCameraActive = earlier?.isCameraActive ?? true;
    this.isSpeakerActive = earlier?.isSpeakerActive ?? !isAudioCall;
    this.media = markRaw(
      new OwnMedia(isAudioCall, services, {
        onLost: (kind) => this.#onDeviceLost(kind),
        onReopened: (track) => {
          // A new stream object makes the screen notice the changed track.
          this.selfStream = new MediaStream(this.media.stream!.getTracks());
          this.onReopened(track);
        },
      }),
    );
    this.track(() => services.nativeShell.keepAwake());
    this.track(() => {
      watch(
        () => this.isInFront(),
        (isInFront) => {
          this.#wasShown ||= isInFront;
          this.isMinimized = this.#wasShown && !isInFront && !this.callClosed;
        },
        { immediate: true },
      );
    });
    // This class on `body` lets scripts of clinics make room for the bar that leads back to the call.
    this.track(() => {
      const mark = (isMinimized: boolean) => document.body.classList.toggle('active-toolbar', isMinimized);
      watch(() => this.isMinimized, mark, { flush: 'sync' });
      return () => mark(false);
    });
  }

  /** Text to show until the others join for the first time. */
  protected abstract readonly firstStatus: string;

  /** Text that says why the others can't be heard or seen. */
  get status(): string {
    if (this.callClosed) return '';
    if (this.isOffline) return texts.callOffline;
    if (this.isReconnecting) return texts.callReconnecting;
    if (this.connectionEstablished) return texts.callWaiting;
    return this.#isAgain ? texts.callBeginsAgain : this.firstStatus;
  }

  get shouldAllowCamera(): boolean {
    return !this.isAudioCall;
  }

  get shouldAllowSpeaker(): boolean {
    return this.isAudioCall && this.services.nativeShell.isPresent;
  }

  /** True while at least one other person is connected to the call. */
  abstract readonly isCallRunning: boolean;

  /** True if this is a group call and others are in it. A newer call then doesn't replace it. */
  get isGathering(): boolean {
    return false;
  }

  /** Informs the others that the user's microphone or camera was switched on or off. */
  protected abstract tellSwitched(kind: 'audio' | 'video', isOn: boolean): void;

  /** Handles the new track of a microphone or camera that was connected again or replaced. */
  protected abstract onReopened(track: MediaStreamTrack): void;

  /** Removes the listeners, timers and connections of the call. Called only once. */
  protected abstract endCall(): void;

  /** Returns false once the call is closed. */
  isInitialized(): boolean {
    return !this.callClosed;
  }

  isInFront(): boolean {
    return this.services.viewService.getCurrentViewElementId() === videoCallView.elementId;
  }

  async toggleMicrophone(): Promise<void> {
    const isMuted = !this.isMuted;
    if (!isMuted && this.media.hasLost('audio') && !(await this.media.reopen('audio'))) return;
    this.isMuted = isMuted;
    this.media.enable('audio', !isMuted);
    this.tellSwitched('audio', !isMuted);
  }

  async toggleCamera(): Promise<void> {
    const isActive = !this.isCameraActive;
    if (isActive && this.media.hasLost('video') && !(await this.media.reopen('video'))) return;
    this.isCameraActive = isActive;
    this.media.enable('video', isActive);
    this.tellSwitched('video', isActive);
  }

  /** Starts the timer that shows the call's duration. A lost connection doesn't stop it. */
  startTimer(): void {
    const start = Date.now();
    this.isTimerRunning = true;
    this.track(() => {
      const tick = () => {
        this.timerText = elapsedText(Date.now() - start);
        this.timerWarning = checkVideoCallWarning(this.thread);
      };
      tick();
      const timer = setInterval(tick, 1000);
      return () => clearInterval(timer);
    });
  }

  /** Number of views to go back when the user leaves the call. It is 2 if the user came from the waiting room for this
   *  call, because the waiting room is left too. */
  get stepsBack(): number {
    const { messageController, sectionService } = this.services;
    const isAwaited = () => messageController.getThreadViewModel()?.thread?.shareId === this.thread.shareId;
    return sectionService.getPreviousView() === WAITING_ROOM && isAwaited() ? 2 : 1;
  }

  /** Always opens the call's own conversation: in another one, the user could write to the wrong person. */
  async minimizeCall(): Promise<void> {
    const { messageController, moduleService, navigation, sectionService } = this.services;
    await navigation.goBackAndWait(this.stepsBack);
    // A user who has returned to the call in the meantime stays there.
    if (sectionService.getCurrentSectionView() === videoCallView.elementId) return;
    const isShown = moduleService.getModuleByName('messages')?.isThreadShown(this.thread.shareId);
    if (!isShown) await messageController.openThread(this.thread);
  }

  maximizeCall(): void {
    if (!this.isInFront()) this.services.viewService.tryNavigateToView(videoCallView);
  }

  /** Asks the user whether to leave the call. Resolves with whether they did. The dialog closes when the call ends. */
  async onCloseCall(): Promise<boolean> {
    if (this.#leaving || this.callClosed) return false;
    this.#leaving = new AbortController();
    const message = this.isAudioCall ? texts.closeAudioCallConfirmation : texts.closeCallConfirmation;
    const { signal } = this.#leaving;
    const isSure = await this.services.dialogs.showConfirmWithOptions({ message, signal });
    this.#leaving = undefined;
    if (isSure) this.closeCall();
    return isSure;
  }

  /** Called before the application closes or the user signs out. Returns true to prevent that for now. */
  holdEnd(leave: () => void): boolean {
    if (this.callClosed) return false;
    void this.onCloseCall().then((isSure) => isSure && leave());
    return true;
  }

  /** Closes a call that the others have ended. A message says so if the user is elsewhere in the application. */
  onEnded(): void {
    const { isAudioCall, isMinimized } = this;
    this.closeCall();
    if (isMinimized) void this.services.dialogs.showMessage(isAudioCall ? texts.audioCallEnded : texts.callEnded);
  }

  closeCall(): void {
    if (this.callClosed) return;
    const { viewService } = this.services;
    this.callClosed = true;
    this.isMinimized = false;
    viewService.leave(this, this.stepsBack);
    this.#end();
    viewService.closeView(videoCallView, true);
  }

  /** Ends the call even if its view is removed without `closeCall`. */
  override dispose(): void {
    this.callClosed = true;
    this.#end();
    super.dispose();
  }

  /** Opens the user's microphone and camera. Resolves with undefined if the call has ended in the meantime. */
  protected async openMedia(): Promise<MediaStream | undefined> {
    const stream = await this.media.open();
    if (!stream) return;
    this.selfStream = stream;
    // The user may have switched a device off before it was open.
    this.media.enable('audio', !this.isMuted);
    this.media.enable('video', this.isCameraActive);
    return stream;
  }

  protected async onNoMedia(error: unknown): Promise<void> {
    this.isMuted = true;
    this.isCameraActive = false;
    await this.services.dialogs.showMessage(mediaProblemText(error, this.isAudioCall));
    this.closeCall();
  }

  /** Follows the connection to the database. The user is notified only if it stays lost for some time. */
  protected followLine(isOnline: boolean): void {
    clearTimeout(this.#offline);
    if (isOnline) this.isOffline = false;
    else
      this.#offline = setTimeout(() => {
        this.isOffline = true;
      }, BLIP);
  }

  /** Marks this device as the one in the call. When the user later joins on another device, the call closes here. */
  protected takeCall(database: RealtimeDatabase, place: string): void {
    this.track(() =>
      takeCall(database, place, () => {
        if (this.callClosed) return;
        this.isTaken = true;
        this.closeCall();
        void this.services.dialogs.showMessage(texts.callOnOtherDevice);
      }),
    );
  }

  #end(): void {
    if (this.#isOver) return;
    this.#isOver = true;
    this.#leaving?.abort();
    clearTimeout(this.#offline);
    endCurrentCall(this.callId);
    this.trigger('callClosed', { callId: this.callId, connected: this.connectionEstablished });
    this.endCall();
    this.media.end();
    this.selfStream = undefined;
  }

  #onDeviceLost(kind: 'audio' | 'video'): void {
    if (this.callClosed) return;
    if (kind === 'audio' && !this.isMuted) void this.toggleMicrophone();
    if (kind === 'video' && this.isCameraActive) void this.toggleCamera();
    void this.services.dialogs.showMessage(kind === 'audio' ? texts.callMicrophoneLost : texts.callCameraLost);
  }
}
