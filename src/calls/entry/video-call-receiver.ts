import { config } from '../../config';
import { texts } from '../../localization';
import type { PatientThreadViewModel, PreparedMessage, ThreadMessage, ThreadPart } from '../../messages';
import { GrowingPause } from '../../shell/helpers/growing-pause';
import type { Services } from '../../shell/services';
import { isCallStart } from '../model/call-message';
import { endedCalls, findActiveCall } from './active-call';
import { type CallMembers, callMembers } from './call-members';
import { currentCall, offerCall } from './current-call';
import { followCall } from './follow-call';
import { checkCurrentCall, openCall } from './open-call';
import { readCall } from './read-call';
import { saveMessageConnected } from './save-message-connected';

/** web views of this version and older ones can't */
const LAST_ANDROID_WITHOUT_CALLS = 4;

/** The calls of one conversation: which can still be joined, and the way into it. */
export class VideoCallReceiver implements ThreadPart {
  readonly members: CallMembers;
  /** the call that can be joined */
  #active?: ThreadMessage;
  /** ids of the messages whose calls are over, but nobody knows yet whether the patient was in them */
  readonly #asked = new Set<string>();
  #isThirdParty = false;

  constructor(
    readonly threadView: PatientThreadViewModel,
    private readonly services: Services,
  ) {
    this.members = callMembers(threadView, services);
    void services.user.getFeatureFlag('useThirdPartyForSingleCalls').then((flag) => {
      this.#isThirdParty = Boolean(flag);
    });
  }

  /** Whoever is in a call can't begin another one. */
  get isInCall(): boolean {
    return currentCall.id !== '';
  }

  get activeCallRequestMessage(): PreparedMessage | undefined {
    return this.threadView.threadMessages.find(({ _id }) => _id === this.#active?._id);
  }

  skip({ callRequestEnd }: ThreadMessage): boolean {
    return Boolean(callRequestEnd);
  }

  onFirstMessages(messages: ThreadMessage[]): void {
    this.#safely(() => this.#findActive(messages));
  }

  beforeNew(messages: ThreadMessage[]): void {
    this.#safely(() => {
      if (messages.some((message) => isCallStart(message) || message.callRequestEnd)) {
        this.#askForMissed(messages);
        this.#withdraw();
      }
      this.#closeEnded(messages);
      this.#findActive(messages);
    });
  }

  /** Whoever loads the page anew here finds the call again. */
  onRead(): void {
    offerCall(this.#active && { userId: this.services.user.id!, shareId: this.#active.shareId });
  }

  dispose(): void {
    offerCall();
  }

  onCard(card: PreparedMessage): void {
    const { originalMessage } = card;
    if (!isCallStart(originalMessage)) return;
    card.allowJoinCall = card._id === this.#active?._id && !this.threadView.otherDeletedThread;
    card.callJoined = this.#asked.has(card._id) ? undefined : Boolean(originalMessage.callConnected);
  }

  /** The recording of a call comes some time after it. */
  afterNew(_cards: PreparedMessage[], messages: ThreadMessage[]): void {
    for (const { customMessageData: data, systemMessageType } of messages) {
      if (systemMessageType !== 'recordingsReady') continue;
      const card = this.threadView.threadMessages.find(({ _id }) => _id === data?.messageId);
      if (!card?.originalMessage.hasRecording || card.recordingsReady) continue;
      const update = { recordingsReady: true, recordings: data!.recordings as ThreadMessage['recordings'] };
      this.threadView.messageService.updateCachedMessage(card.originalMessage, update);
      this.threadView._refreshMessageUI(card, { ...card.originalMessage, ...update });
    }
  }

  joinVideoCall(card: PreparedMessage, isAudio?: boolean): void {
    const { dialogs, nativeShell } = this.services;
    const { originalMessage: message } = card;
    const { majorVersion, system } = nativeShell.device;
    if (message.customMessageData?.customVideoLib) void this.joinCustomCall(card, isAudio);
    else if (system === 'android' && majorVersion <= LAST_ANDROID_WITHOUT_CALLS)
      void dialogs.showMessage(texts.videoNotSupportedOnOldAndroid);
    else if (!checkCurrentCall(message.callId, this.services)) {
      const thread = this.threadView.thread!;
      openCall({ message, thread, isAudio }, this.services);
    }
  }

  /** Into a room of somebody else's. */
  async joinCustomCall({ originalMessage }: PreparedMessage, isAudio?: boolean): Promise<void> {
    const { dialogs, moduleService, profileService, reports, user } = this.services;
    reports.trackEvent('joinCustomCall', 'customCall', user.id);
    const markConnected = () => saveMessageConnected(originalMessage, this.threadView.thread!, this.services);
    try {
      const profile = await profileService.profile();
      if (config.clientConfig.useCustomVideoLib) {
        void moduleService.getModuleByName('customVideoCalls')!.joinCustomCall(originalMessage, profile, isAudio);
        markConnected();
        return;
      }
      const room = this.#isThirdParty ? moduleService.getModuleByName('third-party-video') : undefined;
      if (!room) throw new Error('No module takes calls outside the application.');
      if (await room.joinCustomCall(originalMessage, profile, isAudio)) markConnected();
    } catch (error) {
      void dialogs.showMessage(error);
      reports.trackEvent('joinCustomCall', 'joinError', `Error: ${error}`);
    }
  }

  #findActive(messages: ThreadMessage[]): void {
    this.#active = findActiveCall(messages, this.services.serviceClock) ?? this.#active;
  }

  /** A call that is over, or whose place another takes, would be a missed one. The user may have taken it on another
   *  device. */
  #askForMissed(messages: ThreadMessage[]): void {
    const ended = endedCalls(messages);
    const isOver = ({ _id, callId }: ThreadMessage) => _id === this.#active?._id || ended.includes(callId);
    for (const { originalMessage } of this.threadView.threadMessages)
      if (isCallStart(originalMessage) && !originalMessage.callConnected && isOver(originalMessage))
        void this.#readAgain(originalMessage);
  }

  async #readAgain(message: ThreadMessage): Promise<void> {
    const { _id: messageId, shareId } = message;
    this.#asked.add(messageId);
    const pause = new GrowingPause();
    const ask = () => readCall({ messageId, shareId }, this.services).catch(() => undefined);
    let reply = await ask();
    while (!reply) {
      await pause.wait();
      if (!this.threadView.isInitialized()) return;
      reply = await ask();
    }
    this.#asked.delete(messageId);
    const taken = reply.originalMessage.callConnected ? reply.originalMessage : undefined;
    if (taken) this.threadView.messageService.updateCachedMessage(message, taken);
    this.threadView._refreshMessageUI({ _id: messageId }, taken);
  }

  #withdraw(): void {
    const card = this.activeCallRequestMessage;
    this.#active = undefined;
    this.threadView._refreshMessageUI(card);
  }

  #closeEnded(messages: ThreadMessage[]): void {
    const { moduleService } = this.services;
    if (config.clientConfig.useCustomVideoLib)
      moduleService.getModuleByName('customVideoCalls')?.checkDoctorEndedOngoingCall?.(messages);
    else if (this.#isThirdParty)
      moduleService.getModuleByName('third-party-video')?.checkDoctorEndedOngoingCall?.(messages);
    const next = followCall(messages, this.services);
    if (next) openCall(next, this.services);
  }

  /** The messages are shown whatever happens here. */
  #safely(work: () => void): void {
    try {
      work();
    } catch (error) {
      this.services.reports.trackError(`Error while preparing video calls: ${error}`);
    }
  }
}
