import { texts } from '../../localization';
import type { PatientThreadViewModel, PreparedMessage, ThreadMessage, ThreadPart } from '../../messages';
import { wait } from '../../shell/helpers/wait';
import type { Services } from '../../shell/services';
import { stored } from '../../shell/storage/keys';
import { makeChecker } from '../checker/make-checker';
import { BotViews } from '../checker/views';
import type { AssistantMessage, AssistantMessageFields } from '../model/assistant-message';
import type { BotSummary } from '../model/bot-summary';
import { hasBubbles, type PreparedAssistantMessage, prepareBubbles } from './assistant-card';
import { isSilent, newGoodbye, newWelcome } from './welcome';

interface Members {
  /** Called by the button "Start test" of the welcome. The button "Skip" calls `skipAssistant`. */
  startAssistant(): Promise<void>;
  skipAssistant(press?: { target?: { textContent: string | null } }): Promise<void>;
  /** Called by the button "View" of a summary card. */
  showSummary(botData: BotSummary): Promise<void>;
}

declare module '../../messages/conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    assistantService: AssistantService;
  }
}

type Outgoing = AssistantMessageFields & { messageText?: string };

const TYPING = 700;
/** Types of system messages about a payment. */
const PREPAYMENTS = ['doctorConsultationPrepaid', 'doctorDepositPaid'];

/** Assistant of a doctor in one conversation. After a long silence, it offers the symptom checker (the "test"), and
 *  sends the result to the doctor. */
export class AssistantService implements ThreadPart {
  readonly members: Members = {
    startAssistant: () => this.#start(),
    skipAssistant: (press) => this.#skip(press?.target?.textContent?.trim() || texts.assistantSkip),
    showSummary: (botData) => this.#showSummary(botData),
  };
  /** True while the assistant's welcome keeps the patient from writing messages. */
  #isWaiting = false;
  #isBusy = false;
  #isInTest = false;
  #hasLooked = false;
  #welcome?: AssistantMessage;
  /** Ids of new messages, whose texts appear one after the other. */
  readonly #new = new Set<string>();
  /** The messages that have been shown, by id. When the card of a message is created again, it gets the same object
   *  from here. With a new object, the assistant would seem to type its text again. */
  readonly #said = new Map<string, PreparedAssistantMessage>();
  #isGone = false;

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  /** Current welcome, for scripts of clinics. */
  get assistantMessage(): AssistantMessage | undefined {
    return this.#welcome;
  }

  blocksWriting(): boolean {
    return this.#isWaiting;
  }

  /** Returns true while the symptom checker is open. The conversation then still loads new messages, so that a call
   *  from the doctor is noticed. */
  followsMessages(): boolean {
    return this.#isInTest;
  }

  /** Removes the welcome if the patient has answered it on another device. */
  beforeNew(messages: ThreadMessage[]): void {
    const isAnswered = messages.some(({ assistantMessage, isOutgoing }) => isOutgoing && assistantMessage);
    if (!this.#welcome || !isAnswered) return;
    this.thread._removeMessage(this.#welcome);
    this.#welcome = undefined;
    this.#isWaiting = false;
    this.thread.updateWriting();
  }

  afterNew(cards: PreparedMessage[]): void {
    const call = cards.findLast(({ allowJoinCall }) => allowJoinCall);
    if (call && this.#isInTest) void this.#offerCall(call);
  }

  /** Shows the assistant's welcome after a long silence. */
  onRead(): void {
    const { otherParticipant, paymentService } = this.thread;
    if (this.#hasLooked || !otherParticipant?.hasAssistant || paymentService?.isPending) return;
    this.#hasLooked = true;
    if (otherParticipant.isRejected || !this.#isSilent()) return;
    const date = this.services.serviceClock.now();
    this.#welcome = newWelcome(otherParticipant.displayName, date);
    this.#new.add(this.#welcome._id);
    this.#isWaiting = true;
    this.thread.newMessageSaved({
      _id: this.#welcome._id,
      shareId: otherParticipant.shareId ?? '',
      date: this.#welcome._date,
      isOutgoing: false,
      assistantMessage: this.#welcome,
      assistantMessageNew: true,
    });
    this.thread.updateWriting();
  }

  onCard(card: PreparedMessage): void {
    if (!hasBubbles(card)) return;
    const message = card.originalMessage.assistantMessage as AssistantMessage;
    Object.assign(card, { isMine: false, isTheirs: false, otherName: texts.assistantViewTitle });
    card.assistantMessageNew = message._id === this.#welcome?._id;
    card.assistantMessage = this.#said.get(message._id) ?? this.#say(message, !card.otherParticipant.isRejected);
  }

  /** Returns true for a message of the assistant that is already on the screen. */
  skip({ _id, assistantMessage }: ThreadMessage): boolean {
    const shown =
      assistantMessage?._id && this.thread.threadMessages.find((card) => idOf(card) === assistantMessage._id);
    if (!shown) return false;
    // The service has given the message a new id.
    shown._id = _id;
    return true;
  }

  dispose(): void {
    this.#isGone = true;
  }

  #isSilent(): boolean {
    const { thread, threadMessages } = this.thread;
    const last = threadMessages.at(-1)?.originalMessage;
    const isPayment = PREPAYMENTS.includes(last?.systemMessageType ?? '');
    return isSilent({
      lastDate: isPayment ? undefined : thread?.lastMessageDate,
      now: this.services.serviceClock.now(),
      isAssistantLast: Boolean(last?.assistantMessage),
      isEmpty: !last,
      timeout: stored.assistantTimeout.read(),
    });
  }

  async #start(): Promise<void> {
    const { otherParticipant, paymentService } = this.thread;
    if (paymentService?.isPending) {
      void this.services.dialogs.showMessage(texts.assistantWaitForPayment);
      return;
    }
    if (otherParticipant?.isRejected || this.#isBusy) return;
    this.#isBusy = true;
    this.#isInTest = true;
    const summary = await this.#runChecker();
    this.#isInTest = false;
    if (summary) await this.#deliver([...this.#answeredWelcome(), { botData: summary }]);
    this.#end();
  }

  /** Opens the symptom checker. Resolves with its result, or with undefined if the patient leaves it. */
  #runChecker(): Promise<BotSummary | undefined> {
    const { services, thread } = this;
    return new Promise((resolve) => {
      services.viewService.navigateToView(BotViews.opening, async () => {
        try {
          const checker = await makeChecker(services, { thread });
          checker.bind('assistant-finish', ({ summary }) => resolve(summary));
          checker.bind('assistant-close', () => resolve(undefined));
          return checker;
        } catch (error) {
          resolve(undefined);
          throw error;
        }
      });
    });
  }

  /** Asks whether to answer a call that arrives while the symptom checker is open. */
  async #offerCall({ _id: messageId, originalMessage, otherName }: PreparedMessage): Promise<void> {
    const { dialogs, moduleService } = this.services;
    const join = originalMessage.isAudioCall ? texts.joinAudioCall : texts.startVideoCall;
    const question = { message: `${otherName} ${texts.isCalling}`, confirmButtons: `${join},${texts.later}` };
    if (!(await dialogs.showConfirmWithOptions(question))) return;
    const { shareId } = originalMessage;
    await moduleService.getModuleByName('messages')?.processVideoCallMessage({ type: 'message', shareId, messageId });
  }

  async #skip(messageText: string): Promise<void> {
    if (this.#isBusy) return;
    this.#isBusy = true;
    const goodbye = newGoodbye(this.services.serviceClock.now());
    this.#new.add(goodbye._id);
    const answer: Outgoing[] = [{ assistantMessage: {}, messageText }, { assistantMessage: goodbye }];
    try {
      for (const message of [...this.#answeredWelcome(), ...answer]) await this.#send(message);
    } catch {
      // The error is ignored, because the patient can write to the doctor even if these messages are missing. If the
      // device is offline, the patient sees an error when sending the next message.
    }
    this.#end();
  }

  async #deliver(messages: Outgoing[]): Promise<void> {
    const { dialogs } = this.services;
    for (const message of messages)
      for (;;)
        try {
          await this.#send(message);
          break;
        } catch (error) {
          const confirmButtons = `${texts.tryAgain},${texts.cancel}`;
          if (!(await dialogs.showConfirmWithOptions({ message: String(error), confirmButtons }))) return;
        }
  }

  async #send(message: Outgoing): Promise<void> {
    const { otherParticipant } = this.thread.thread!;
    const data = { messageText: '', ...message, otherParticipant, allowEmptyText: true, isUrgent: false };
    await this.thread.getMessageController().sendMessage(data);
  }

  /** Returns the welcome as a message to send. Until the patient answers it, it exists only on this device. */
  #answeredWelcome(): Outgoing[] {
    const welcome = this.#welcome;
    this.#welcome = undefined;
    for (const card of this.thread.threadMessages) card.assistantMessageNew = false;
    return welcome ? [{ assistantMessage: { ...welcome, skip: true } }] : [];
  }

  /** Lets the patient write again, and loads the messages that have arrived in the meantime. */
  #end(): void {
    this.#isBusy = false;
    this.#isWaiting = false;
    this.thread.updateWriting();
    const { shareId } = this.thread.thread!;
    if (shareId) void this.thread.getMessageController().refreshThreadView(shareId);
    this.thread.scrolledToBottom = true;
    this.thread.scrollToEnd();
  }

  #say(message: AssistantMessage, isEnabled: boolean): PreparedAssistantMessage {
    const isNew = this.#new.has(message._id);
    const prepared = prepareBubbles(message, isEnabled, isNew);
    this.#said.set(message._id, prepared);
    if (isNew) void this.#type(prepared);
    return prepared;
  }

  async #type({ buttons, messages, welcome }: PreparedAssistantMessage): Promise<void> {
    for (const bubble of messages) {
      Object.assign(bubble, { hideMessage: false, typing: true });
      this.thread.scrollToEnd();
      await wait(TYPING);
      if (this.#isGone) return;
      bubble.typing = false;
    }
    buttons.visible = Boolean(welcome);
    this.thread.scrollToEnd();
  }

  async #showSummary(botData: BotSummary): Promise<void> {
    const { services } = this;
    services.viewService.navigateToView(BotViews.resultSummary, async () => {
      const { SymptomSummaryViewModel } = await import('../checker/results/symptom-summary-view-model');
      return new SymptomSummaryViewModel(services, botData);
    });
  }
}

const idOf = ({ originalMessage }: PreparedMessage): string | undefined => originalMessage.assistantMessage?._id;
