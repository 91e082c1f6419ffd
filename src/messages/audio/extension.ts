/*
 * Connects voice messages to a conversation. For each view model, `create` builds a `ThreadAudio`,
 * gives it the function that sends a stored recording, and mirrors selected members of its
 * recording and playback on the view model. The returned part answers the conversation's questions
 * about writing and leaving from the state of the recording, and passes new voice messages on to
 * it. Cards with audio are drawn by `VoiceBubble`.
 */
import { toRaw, watch } from 'vue';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { VoiceMessage } from '../model/thread-message';
import type { ThreadExtension, ThreadPart } from '../model/thread-part';
import type { VoicePlayback } from './playback/voice-playback';
import type { VoiceRecording } from './recording/voice-recording';
import ThreadRecording from './ThreadRecording.vue';
import { ThreadAudio } from './thread-audio';
import VoiceBubble from './VoiceBubble.vue';
import VoiceButton from './VoiceButton.vue';

/** Members of `VoiceRecording` that the conversation's view model has under the same names. A clinic's templates and
 *  scripts use them there. */
const OF_RECORDING = [
  'isAudioAllowed',
  'isRecordingAudio',
  'loading',
  'recordingTime',
  'audioProgressWidth',
  'audioTime',
  'audioSave',
  'audioRecording',
  'waitAudioPromise',
  'onAttachAudio',
  'onStopAudio',
  'onSendAudio',
] as const satisfies (keyof VoiceRecording)[];
const OF_PLAYBACK = [
  'currentAudio',
  'currentAudioTimer',
  'playAudioMessage',
  'pauseAudioMessage',
  'stopCurrentAudio',
  'shouldShowLoading',
  'shouldShowPlay',
  'shouldShowPause',
  'getAudioDuration',
  'getAudioProgressWidth',
  'getAudioTime',
] as const satisfies (keyof VoicePlayback)[];

/**
 * `as const` keeps the literal names, so this type has exactly the listed members. A name added to
 * a list is thus both typed here and defined by `publish`.
 */
type Members = Pick<VoiceRecording, (typeof OF_RECORDING)[number]> & Pick<VoicePlayback, (typeof OF_PLAYBACK)[number]>;

interface VoicePart extends ThreadPart {
  audio: ThreadAudio;
  /** True if the recording bar had the focus when it was removed. The microphone button then takes the focus. */
  isFocusLost: boolean;
}

/**
 * This adds only types. The values come from `publish` and from `members` in `create`.
 */
declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    voiceMessages: VoicePart;
    /** Sends a stored recording as a message. Rejects if that fails, after an error message was shown to the user. */
    onAudioAttached(audio: VoiceMessage): Promise<void>;
  }
}

export const voiceMessages: ThreadExtension = {
  create: (viewModel, services): VoicePart => {
    const onAudioAttached = senderOf(viewModel, services);
    const audio = new ThreadAudio(services, { onAudioAttached });
    publish(viewModel, audio.recording, OF_RECORDING);
    publish(viewModel, audio.playback, OF_PLAYBACK);
    // With `sync`, `updateWriting` runs within the very assignment that changes the flag, when
    // `blocksWriting` already returns the new value.
    const endWatch = watch(
      () => audio.recording.isRecordingAudio,
      () => viewModel.updateWriting(),
      { flush: 'sync' },
    );
    return {
      audio,
      isFocusLost: false,
      members: { onAudioAttached },
      blocksWriting: () => audio.recording.isRecordingAudio,
      hasUnsavedChanges: () => audio.recording.isUnsent,
      holdLeaving: (leave) => audio.recording.holdLeaving(leave),
      afterNew(cards) {
        for (const card of cards) if (card.audio) audio.recording.onArrived(card.audio);
      },
      dispose() {
        // Ended first, so that a change of the flag during `audio.dispose()` no longer reaches the
        // view model.
        endWatch();
        audio.dispose();
      },
    };
  },
  cards: [{ fits: ({ audio }) => Boolean(audio), component: VoiceBubble }],
  blocks: [
    { place: 'bottom', component: ThreadRecording },
    { place: 'buttons', component: VoiceButton },
  ],
};

function publish<Owner extends object>(viewModel: object, owner: Owner, names: readonly (keyof Owner)[]): void {
  // Defines the properties on the raw object, not through Vue's proxy. They have no setter and
  // can't be redefined, so publishing the same name twice on one view model throws.
  for (const name of names)
    Object.defineProperty(toRaw(viewModel), name, {
      // Reads the owner at each access, so the view model holds no copy that could become stale.
      get() {
        const value = owner[name];
        // Called through the view model, an unbound method would get the view model as `this`.
        // Each read returns a new function, so don't compare them by identity.
        return typeof value === 'function' ? value.bind(owner) : value;
      },
    });
}

function senderOf(viewModel: PatientThreadViewModel, { dialogs }: Pick<Services, 'dialogs'>) {
  return async (audio: VoiceMessage): Promise<void> => {
    // Taken before the first `await`, so a later refresh concerns the participant who was written
    // to, even if `viewModel.thread` has changed by then. The thread must be loaded at this point.
    const { otherParticipant } = viewModel.thread!;
    const controller = viewModel.getMessageController();
    try {
      await controller.sendMessage({ allowEmptyText: true, messageText: '', audio, otherParticipant });
    } catch (error) {
      void dialogs.showMessage(error);
      // Loads the conversation again, because the service may have stored the message although its reply was lost.
      if (error instanceof RequestError && error.status === 0)
        void controller.refreshThreadView(otherParticipant.shareId!);
      // Passed on even though the user was told, so that the caller knows the recording wasn't
      // confirmed as sent.
      throw error;
    }
  };
}
