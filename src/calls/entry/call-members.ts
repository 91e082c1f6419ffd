import { texts } from '../../localization';
import type { PatientThreadViewModel, PreparedMessage, ThreadMessage } from '../../messages';
import type { Services } from '../../shell/services';
import { videoCallView } from '../views';
import { currentCall } from './current-call';

/** Press on a card, by the user or simulated by a clinic's script. */
interface Press {
  data: PreparedMessage;
  preventDefault?(): void;
}

/** Functions that the cards of calls in a conversation use. Scripts of clinics may replace them. */
export interface CallMembers {
  /** False in the web views of some old phones. */
  isReceiverVideoCallSupported: boolean;
  /** Id of the call that the user is in; empty without a call. */
  readonly currentCallId: string;
  isInCallView(): boolean;
  onJoinCallClick(press: Press): void;
  /** Without `isAudio`, the call's message decides whether there is video. */
  joinVideoCall(card: PreparedMessage, isAudio?: boolean): void;
  playRecordedVideo(press: Press): void;
  tryPlayRecording(message: ThreadMessage): Promise<void>;
  getCallMissedText(card: PreparedMessage): string;
  getCallJoinedText(card: PreparedMessage): string;
  getAudioCallMissedText(card: PreparedMessage): string;
  getAudioCallJoinedText(card: PreparedMessage): string;
}

export function callMembers(thread: PatientThreadViewModel, services: Services): CallMembers {
  /** Makes one of the functions that return a text for a call's card. The text is `current` while the user is in the
   *  card's call, and otherwise `other`. */
  const textOf = (current: string, other: string) => (card: PreparedMessage) =>
    currentCall.id && currentCall.id === card.originalMessage.callId ? current : other;
  return {
    isReceiverVideoCallSupported: 'RTCPeerConnection' in globalThis,
    get currentCallId() {
      return currentCall.id;
    },
    isInCallView: () => services.viewService.getCurrentViewId() === videoCallView.viewId,
    onJoinCallClick(press) {
      press.preventDefault?.();
      thread.joinVideoCall(press.data);
    },
    joinVideoCall: (card, isAudio) => thread.videoCallReceiver.joinVideoCall(card, isAudio),
    playRecordedVideo(press) {
      press.preventDefault?.();
      void thread.tryPlayRecording(press.data.originalMessage);
    },
    async tryPlayRecording(message) {
      const { tryPlayRecording } = await import('../recording/try-play-recording');
      await tryPlayRecording(message, services);
    },
    getCallMissedText: textOf(texts.callRequestCurrent, texts.callRequestMissed),
    getCallJoinedText: textOf(texts.callRequestCurrent, texts.callRequestJoined),
    getAudioCallMissedText: textOf(texts.audioCallRequestCurrent, texts.audioCallRequestMissed),
    getAudioCallJoinedText: textOf(texts.audioCallRequestCurrent, texts.audioCallRequestJoined),
  };
}
