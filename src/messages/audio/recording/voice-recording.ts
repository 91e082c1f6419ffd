import { texts } from '../../../localization';
import { failureText } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { stored } from '../../../shell/storage/keys';
import { ViewModel } from '../../../toolkit';
import type { VoiceMessage } from '../../model/thread-message';
import type { AudioFiles } from '../audio-files';
import { canRecordInBrowser } from '../capture/browser-microphone';
import { AttachAudioHelpViewModel } from '../help/attach-audio-help-view-model';
import { attachAudioHelpView } from '../help/view';
import { getAudioTime } from '../minutes-and-seconds';
import { microphoneProblem } from './microphone-problem';
import { Mp3Recorder } from './mp3-recorder';

const LONGEST = 120;

/** "stopped": the microphone is off, and what was said waits for the user. */
type Stage = 'idle' | 'starting' | 'recording' | 'stopped' | 'sending';

export type RecordingServices = Pick<
  Services,
  'dialogs' | 'navigation' | 'nativeShell' | 'reports' | 'site' | 'viewService'
>;

interface RecordingEvents {
  /** The microphone is about to listen: nothing else should be heard. */
  starting: object;
}

/** One voice message, from the press on the microphone until it was sent or dropped. */
export class VoiceRecording extends ViewModel<RecordingEvents> {
  readonly isAudioAllowed: boolean;
  readonly audioSave: Mp3Recorder;
  /** whole seconds */
  audioTime = 0;
  /** what was said, once the microphone is off */
  audioRecording?: Blob;
  /** settles when the recording that was stopped last is there */
  waitAudioPromise: Promise<unknown> = Promise.resolve();
  stage: Stage = 'idle';
  #timer?: ReturnType<typeof setInterval>;
  /** already on the service, when only the message didn't arrive */
  #saved?: VoiceMessage;
  #isWanted = false;
  #isAsking = false;
  #isLeft = false;

  constructor(
    private readonly services: RecordingServices,
    private readonly files: Pick<AudioFiles, 'save'>,
    /** Rejects when the message didn't arrive. */
    private readonly send: (audio: VoiceMessage) => unknown,
    recorder = new Mp3Recorder(services),
  ) {
    super();
    this.audioSave = recorder;
    this.isAudioAllowed = services.nativeShell.isPresent || canRecordInBrowser();
    recorder.bind('error', ({ errorMessage }) => this.#onError(errorMessage));
  }

  /** The recording bar stands in place of the text box. */
  get isRecordingAudio(): boolean {
    return this.stage === 'recording' || this.stage === 'stopped';
  }

  /** What was said is only here. */
  get isUnsent(): boolean {
    return this.isRecordingAudio || this.loading;
  }

  /** The outcome decides whether something would be lost. */
  get loading(): boolean {
    return this.stage === 'sending';
  }

  /** The microphone is on, or about to be. */
  get isListening(): boolean {
    return this.stage === 'starting' || this.stage === 'recording';
  }

  get recordingTime(): string {
    return getAudioTime(this.audioTime);
  }

  get audioProgressWidth(): string {
    return `${Math.round((100 * this.audioTime) / LONGEST)}%`;
  }

  /** The first time on a device the user reads how it works. */
  onAttachAudio(): void {
    if (this.stage !== 'idle') return;
    if (stored.vemoHasRecordedAudio.read()) {
      void this.start();
      return;
    }
    stored.vemoHasRecordedAudio.write('true');
    const { navigation, viewService } = this.services;
    const help = new AttachAudioHelpViewModel(navigation, () => void this.start());
    viewService.navigateToView(attachAudioHelpView, help);
  }

  async start(): Promise<void> {
    if (this.stage !== 'idle' || this.#isLeft) return;
    this.stage = 'starting';
    this.#saved = undefined;
    this.audioRecording = undefined;
    this.waitAudioPromise = Promise.resolve();
    this.audioTime = 0;
    this.trigger('starting', {});
    this.#isWanted = true;
    try {
      await this.services.navigation.guardSlowPromise(this.audioSave.start());
      this.stage = 'recording';
      this.#count();
    } catch (error) {
      this.stage = 'idle';
      if (this.#isWanted) this.#explain(error);
    }
  }

  /** Turns the microphone off. What was said can still be sent or dropped. */
  halt(): void {
    if (this.stage === 'starting') {
      this.#isWanted = false;
      void this.audioSave.stop();
    }
    if (this.stage !== 'recording') return;
    this.stage = 'stopped';
    clearInterval(this.#timer);
    this.waitAudioPromise = this.#keep(this.audioSave.stop());
  }

  async onSendAudio(): Promise<void> {
    if (!this.isRecordingAudio) return;
    this.halt();
    this.stage = 'sending';
    await this.waitAudioPromise;
    if (!this.audioRecording) return;
    try {
      this.#saved ??= await this.files.save(this.audioRecording, this.audioTime);
      await this.send(this.#saved);
      this.audioRecording = undefined;
      this.stage = 'idle';
    } catch {
      // The user has been told why. The bar is back, and nothing has to be said again.
      this.stage = 'stopped';
    }
  }

  /** The conversation has the message: the service had only answered too late. */
  onArrived({ _id }: VoiceMessage): void {
    if (this.stage === 'stopped' && this.#saved?._id === _id) this.#end();
  }

  onStopAudio(): void {
    if (!this.isRecordingAudio) return;
    if (this.stage === 'recording') void this.audioSave.stop().catch(() => {});
    this.#end();
  }

  /** Nobody loses two minutes of speech by one press: true when the user is asked first. */
  holdLeaving(leave: () => void): boolean {
    if (!this.isRecordingAudio) return false;
    this.halt();
    void this.#ask(leave);
    return true;
  }

  /** What was sent before still goes its way. */
  override dispose(): void {
    super.dispose();
    this.#isLeft = true;
    this.#isWanted = false;
    clearInterval(this.#timer);
    this.audioSave.dispose();
  }

  async #ask(leave: () => void): Promise<void> {
    if (this.#isAsking) return;
    this.#isAsking = true;
    const isLeaving = await this.services.dialogs.showConfirmWithOptions({
      message: texts.unsavedChangesDialogContent,
      title: texts.unsavedChangesDialogTitle,
      confirmButtons: `${texts.leave},${texts.stay}`,
    });
    this.#isAsking = false;
    if (!isLeaving) return;
    this.onStopAudio();
    leave();
  }

  /** By the clock: timers of a busy page come late. */
  #count(): void {
    const start = performance.now();
    this.#timer = setInterval(() => {
      this.audioTime = Math.min(LONGEST, Math.round((performance.now() - start) / 1000));
      if (this.audioTime === LONGEST) this.halt();
    }, 1000);
  }

  async #keep(recording: Promise<Blob>): Promise<void> {
    const work = recording.then((blob) => {
      this.audioRecording = blob;
    });
    try {
      await this.services.navigation.guardSlowPromise(work);
    } catch (error) {
      this.#end();
      this.#explain(error);
    }
  }

  #end(): void {
    clearInterval(this.#timer);
    this.audioRecording = undefined;
    this.stage = 'idle';
  }

  #onError(errorMessage: string): void {
    if (this.audioSave.running) {
      this.halt();
      void this.services.dialogs.showMessage(texts.recordingInterrupted);
    } else {
      this.#end();
      this.#explain(new Error(errorMessage));
    }
  }

  #explain(error: unknown): void {
    const { dialogs, reports, site } = this.services;
    const problem = microphoneProblem(error);
    if (!problem) reports.trackError(error);
    void dialogs.showMessage(problem ?? failureText({ status: 0, isTimeout: site.isOnLine() }));
  }
}
