import { watch } from 'vue';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { isCovered } from '../../toolkit/covered';
import type { VoiceMessage } from '../model/thread-message';
import { AudioFiles } from './audio-files';
import { VoicePlayback } from './playback/voice-playback';
import { type RecordingServices, VoiceRecording } from './recording/voice-recording';

type Needs = RecordingServices & Pick<Services, 'app' | 'appState' | 'loadingTool' | 'requests' | 'user'>;

/** Function that the conversation provides for its voice messages. */
export interface VoiceConversation {
  /** Sends a message with the stored recording. Rejects if that fails, after an error message was shown to the user.
   *  The recording can then be sent again. */
  onAudioAttached(audio: VoiceMessage): unknown;
}

/** Recording and playback of the voice messages in one conversation. */
export class ThreadAudio extends ViewModel {
  readonly recording: VoiceRecording;
  readonly playback: VoicePlayback;

  constructor(
    services: Needs,
    conversation: VoiceConversation,
    files: Pick<AudioFiles, 'save' | 'addressOf'> = new AudioFiles(services),
  ) {
    super();
    this.playback = new VoicePlayback(services, files, () => !this.recording.isListening);
    this.recording = new VoiceRecording(services, files, (audio) => conversation.onAudioAttached(audio));
    this.track(() => this.recording.bind('starting', () => this.playback.stopCurrentAudio()));
    // Stops recording and playback when another view opens, because that view may have its own sound, such as a call.
    this.track(() => services.app.router.bind('change', () => this.#beQuiet()));
    // Stops recording and playback when the page is covered because the user was signed out.
    this.track(() => watch(isCovered, () => this.#beQuiet()));
    // On a phone, stops recording when the application is paused, for example by a phone call.
    if (services.nativeShell.isPresent) this.track(() => services.appState.bind('paused', () => this.recording.halt()));
  }

  override dispose(): void {
    super.dispose();
    this.recording.dispose();
    this.playback.dispose();
  }

  #beQuiet(): void {
    this.recording.halt();
    this.playback.stopCurrentAudio();
  }
}
