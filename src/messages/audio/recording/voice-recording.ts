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

/** Stages of a voice message. In the stage "stopped", the microphone is off, and the recording is kept until the user
 *  sends or deletes it. */
type Stage = 'idle' | 'starting' | 'recording' | 'stopped' | 'sending';

export type RecordingServices = Pick<
  Services,
  'dialogs' | 'navigation' | 'nativeShell' | 'reports' | 'site' | 'viewService'
>;

interface RecordingEvents {
  /** Raised before the microphone is turned on. Listeners stop all other sound. */
  starting: object;
}

/** One voice message, from the press on the microphone button until it is sent or deleted. */
export class VoiceRecording extends ViewModel<RecordingEvents> {
  readonly isAudioAllowed: boolean;
  readonly audioSave: Mp3Recorder;
  /** Length of the recording in whole seconds. */
  audioTime = 0;
  /** The recording, available after the microphone was turned off. */
  audioRecording?: Blob;
  /** Resolves when the latest recording is available, or when it has failed. */
  waitAudioPromise: Promise<unknown> = Promise.resolve();
  stage: Stage = 'idle';
  #timer?: ReturnType<typeof setInterval>;
  /** Recording that is already uploaded. If the message with the recording can't be sent, the next attempt needs no
   *  second upload. */
  #saved?: VoiceMessage;
  #isWanted = false;
  #isAsking = false;
  #isLeft = false;

  constructor(
    private readonly services: RecordingServices,
    private readonly files: Pick<AudioFiles, 'save'>,
    /** Sends the message with the recording. Rejects if that fails. */
    private readonly send: (audio: VoiceMessage) => unknown,
    recorder = new Mp3Recorder(services),
  ) {
    super();
    this.audioSave = recorder;
    this.isAudioAllowed = services.nativeShell.isPresent || canRecordInBrowser();
    recorder.bind('error', ({ errorMessage }) => this.#onError(errorMessage));
  }

  /** Returns whether the recording bar is shown instead of the text box. */
  get isRecordingAudio(): boolean {
    return this.stage === 'recording' || this.stage === 'stopped';
  }

  /** Returns whether there is a recording that hasn't been sent yet. It could be lost if the user leaves. */
  get isUnsent(): boolean {
    return this.isRecordingAudio || this.loading;
  }

  /** Returns whether the recording is being sent. */
  get loading(): boolean {
    return this.stage === 'sending';
  }

  /** Returns whether the microphone is on, or is being turned on. */
  get isListening(): boolean {
    return this.stage === 'starting' || this.stage === 'recording';
  }

  get recordingTime(): string {
    return getAudioTime(this.audioTime);
  }

  get audioProgressWidth(): string {
    return `${Math.round((100 * this.audioTime) / LONGEST)}%`;
  }

  /** Starts a recording. Before the first recording on a device, a screen explains voice messages. */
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

  /** Turns off the microphone. If the recording had already begun, the user can still send or delete it. */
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
      // The user has already seen an error message. The recording is kept, and can be sent again.
      this.stage = 'stopped';
    }
  }

  /** Closes the recording bar if the message with this recording appears in the conversation, although sending it
   *  seemed to fail. */
  onArrived({ _id }: VoiceMessage): void {
    if (this.stage === 'stopped' && this.#saved?._id === _id) this.#end();
  }

  onStopAudio(): void {
    if (!this.isRecordingAudio) return;
    if (this.stage === 'recording') void this.audioSave.stop().catch(() => {});
    this.#end();
  }

  /** Returns true if there is a recording that would be lost. The user is then asked, and `leave` is called if they
   *  agree to lose it. */
  holdLeaving(leave: () => void): boolean {
    if (!this.isRecordingAudio) return false;
    this.halt();
    void this.#ask(leave);
    return true;
  }

  /** Turns off the microphone. A message that is already being sent isn't affected. */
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

  /** Updates the length of the recording every second. The length is measured with the clock, because timers are late
   *  on a busy page. */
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
