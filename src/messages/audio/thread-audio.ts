import { watch } from 'vue';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { isCovered } from '../../toolkit/covered';
import type { VoiceMessage } from '../model/thread-message';
import { AudioFiles } from './audio-files';
import { VoicePlayback } from './playback/voice-playback';
import { type RecordingServices, VoiceRecording } from './recording/voice-recording';

type Needs = RecordingServices & Pick<Services, 'app' | 'appState' | 'loadingTool' | 'requests' | 'user'>;

/** What a conversation does for its voice messages. */
export interface VoiceConversation {
  /** Sends the stored recording as a message. Rejects when it didn't arrive and the user has been told: the recording
   *  then waits for another try. */
  onAudioAttached(audio: VoiceMessage): unknown;
}

/** Everything of a conversation that is spoken. A conversation makes one for itself and disposes it. */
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
    // Another view, such as a call, has the ear of the user.
    this.track(() => services.app.router.bind('change', () => this.#beQuiet()));
    // Whoever is signed out is neither heard nor recorded.
    this.track(() => watch(isCovered, () => this.#beQuiet()));
    // On a phone that is how a call of its own begins.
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
