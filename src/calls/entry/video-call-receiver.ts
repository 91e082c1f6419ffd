import { config } from '../../config';
import { texts } from '../../localization';
import type { PatientThreadViewModel, PreparedMessage, ThreadMessage, ThreadPart } from '../../messages';
import { Backoff } from '../../shell/helpers/backoff';
import type { Services } from '../../shell/services';
import { isCallStart } from '../model/call-message';
import { endedCalls, findActiveCall } from './active-call';
import { type CallMembers, callMembers } from './call-members';
import { currentCall, offerCall } from './current-call';
import { followCall } from './follow-call';
import { checkCurrentCall, openCall } from './open-call';
import { readCall } from './read-call';
import { saveMessageConnected } from './save-message-connected';

/** Last version of Android whose web view doesn't support calls. */
const LAST_ANDROID_WITHOUT_CALLS = 4;

/** Handles the calls of one conversation: finds the one that can still be joined, and opens it. */
export class VideoCallReceiver implements ThreadPart {
  readonly members: CallMembers;
  /** Message of the call that can be joined. */
  #active?: ThreadMessage;
  /** Ids of messages about past calls. For these, the service was asked whether the patient took part, and hasn't
   *  answered yet. */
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

  /** True while the page is in a call, so that no other one can begin. */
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

  /** Makes this conversation open again after a reload of the page, as long as it offers a call. */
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

  /** Updates the card of a past call when its recording is available. */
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

  /** Joins a call in an external video service. */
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

  /** This device doesn't know whether the user took part in a past call on another device, so it asks the service.
   *  Without the answer, the call's card would say that the call was missed, even if the user had accepted it
   *  elsewhere. */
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
    const pause = new Backoff();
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

  /** Reports errors instead of throwing them, so that the messages are shown in any case. */
  #safely(work: () => void): void {
    try {
      work();
    } catch (error) {
      this.services.reports.trackError(`Error while preparing video calls: ${error}`);
    }
  }
}
