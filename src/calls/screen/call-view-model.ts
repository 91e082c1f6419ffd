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

/** what the user lets the others hear and see, and how they hear them */
export interface OwnDevices {
  isMuted: boolean;
  isCameraActive: boolean;
  isSpeakerActive: boolean;
}

export interface CallFacts {
  callId: string;
  isAudioCall: boolean;
  /** of the call whose place it takes: nothing is switched on without a press */
  earlier?: OwnDevices;
  /** the conversation that the call belongs to */
  thread: ThreadRecord;
}

export interface CallEvents {
  /** A picture or sound of the others arrives, also again after each new connection. */
  videoConnectionEstablished: { callId: string };
  callClosed: { callId: string; connected: boolean };
}

const WAITING_ROOM = '#waiting-room';
/** The line to the database may be away so long before the user hears of it. */
const BLIP = 2000;

/** What a call with one and a call with many have in common: it stays while the user is elsewhere in the application, and
 *  ends once. */
export abstract class CallViewModel extends ViewModel<CallEvents> implements OwnDevices {
  /** stands in the view of calls */
  abstract readonly screen: Component;
  readonly callId: string;
  readonly isAudioCall: boolean;
  readonly thread: ThreadRecord;

  isMuted: boolean;
  isCameraActive: boolean;
  isSpeakerActive: boolean;
  selfStream?: MediaStream = undefined;
  /** The user is elsewhere in the application. */
  isMinimized = false;
  /** Closing has begun. */
  callClosed = false;
  connectionEstablished = false;
  /** The page may have missed that it is over, or that there is a new one: also while this one was opened. */
  isBehind = true;
  /** Something has arrived in a conversation. Answers whether the call is over by that. */
  onNews?: (payload: PushPayload) => Promise<boolean>;
  /** Nobody can be reached from here. */
  isOffline = false;
  /** Sound and picture are looking for their way again. */
  isReconnecting = false;
  isTimerRunning = false;
  timerText = '00:00';
  /** little time is left of the appointment */
  timerWarning: { warning: true } | { alert: true } | null = null;
  /** The user goes on with another device. */
  protected isTaken = false;
  protected readonly media: OwnMedia;
  readonly #isAgain: boolean;
  #wasShown = false;
  /** the question whether to leave */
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
          // The same stream with another track: the screen looks again.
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
    // Editions move their own bars out of the way of the one that leads back to the call.
    this.track(() => {
      const mark = (isMinimized: boolean) => document.body.classList.toggle('active-toolbar', isMinimized);
      watch(() => this.isMinimized, mark, { flush: 'sync' });
      return () => mark(false);
    });
  }

  /** what to read while nobody has come yet */
  protected abstract readonly firstStatus: string;

  /** why the others aren't heard and seen */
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

  /** The others are there. */
  abstract readonly isCallRunning: boolean;

  /** Others are in it, whoever calls anew. */
  get isGathering(): boolean {
    return false;
  }

  /** The others learn whether they hear and see the user. */
  protected abstract tellSwitched(kind: 'audio' | 'video', isOn: boolean): void;

  /** A device that was disconnected has come again, or another in its place. */
  protected abstract onReopened(track: MediaStreamTrack): void;

  /** Ends what listens and ticks. Runs once. */
  protected abstract endCall(): void;

  /** false once the call was closed */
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

  /** Counts from the first picture or sound, whatever happens to the connection later. */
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

  /** The room in which the user has waited for this call is left with it. In another doctor's they wait on. */
  get stepsBack(): number {
    const { messageController, sectionService } = this.services;
    const isAwaited = () => messageController.getThreadViewModel()?.thread?.shareId === this.thread.shareId;
    return sectionService.getPreviousView() === WAITING_ROOM && isAwaited() ? 2 : 1;
  }

  /** To the conversation of the call. The user may have come from another one, and would write there to somebody else. */
  async minimizeCall(): Promise<void> {
    const { messageController, moduleService, navigation, sectionService } = this.services;
    await navigation.goBackAndWait(this.stepsBack);
    // Whoever has returned to the call by then stays in it.
    if (sectionService.getCurrentSectionView() === videoCallView.elementId) return;
    const isShown = moduleService.getModuleByName('messages')?.isThreadShown(this.thread.shareId);
    if (!isShown) await messageController.openThread(this.thread);
  }

  maximizeCall(): void {
    if (!this.isInFront()) this.services.viewService.tryNavigateToView(videoCallView);
  }

  /** The user wants to leave. Answers whether they really did: the question ends with the call. */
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

  /** Such as one press too many on a phone's "Back". */
  holdEnd(leave: () => void): boolean {
    if (this.callClosed) return false;
    void this.onCloseCall().then((isSure) => isSure && leave());
    return true;
  }

  /** The others have ended it. Whoever is elsewhere wouldn't see that. */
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

  /** Also when the page lets go of the view by itself. */
  override dispose(): void {
    this.callClosed = true;
    this.#end();
    super.dispose();
  }

  /** Nothing when the call ended meanwhile. */
  protected async openMedia(): Promise<MediaStream | undefined> {
    const stream = await this.media.open();
    if (!stream) return;
    this.selfStream = stream;
    // They may have been switched off before they were there.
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

  /** The line to the database stands, or is lost. */
  protected followLine(isOnline: boolean): void {
    clearTimeout(this.#offline);
    if (isOnline) this.isOffline = false;
    else
      this.#offline = setTimeout(() => {
        this.isOffline = true;
      }, BLIP);
  }

  /** The own devices are on: the call is here now, and not on another device of the user's. */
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
