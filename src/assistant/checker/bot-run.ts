import { texts } from '../../localization';
import type { PatientThreadViewModel } from '../../messages';
import type { Condition } from '../../records';
import type { ViewEntry } from '../../shell/navigation/view-service';
import { isSignedOut } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { DomService } from '../chat/dom-service';
import type { BotSummary } from '../model/bot-summary';
import { newBotState } from './bot-state';
import type { Myself } from './myself';
import { BotService } from './protocol/bot-service';
import { QuestionService } from './question-service';

/** Reason why the symptom checker was opened. */
export interface BotPurpose {
  /** Condition that the patient wants to check. */
  condition?: Condition;
  /** Conversation with the doctor who gets the result. */
  thread?: Pick<PatientThreadViewModel, 'otherParticipant'>;
}

/** Functions of the symptom checker that its steps can call. */
interface Stage {
  restart(): void;
  /** Sends the result to the conversation. */
  finish(summary: BotSummary): void;
}

/** Step of the symptom checker. If the chat is cleared, the rest of the step never runs. */
export type BotStep = (run: BotRun) => Promise<void>;

/** One run of the symptom checker, with the data that its steps share. */
export class BotRun {
  readonly service: BotService;
  readonly question = new QuestionService();
  readonly state = newBotState();
  /** True if leaving the chat now would lose answers of the patient, or a result that they haven't opened yet. */
  hasAnswers = false;
  #onShown?: () => void;

  constructor(
    readonly services: Services,
    readonly chat: DomService,
    readonly purpose: BotPurpose,
    readonly myself: Myself,
    readonly stage: Stage,
    /** True if the patient has chosen to start again. */
    readonly startOver: boolean,
  ) {
    this.service = new BotService(services, myself.id);
  }

  /** Called when the chat is visible again. The delay lets the browser draw it first, so
   *  that the next control can take the focus. */
  onViewShown(): void {
    setTimeout(() => this.#onShown?.());
  }

  /** Opens a view over the chat. Resolves when the patient comes back from it, with or without a choice. */
  async visit<Model extends object>(view: ViewEntry<Model>, viewModel: NoInfer<Model>): Promise<void> {
    const back = new Promise<void>((resolve) => {
      this.#onShown = resolve;
    });
    this.services.viewService.navigateToView(view, viewModel);
    await back;
  }

  /** Sends a request, and shows that the bot is typing until the reply arrives. After a failure, the patient can try
   *  again as often as they like. */
  async ask<Reply>(send: () => Promise<Reply>): Promise<Reply> {
    for (;;)
      try {
        return await this.chat.botBubble(send());
      } catch (error) {
        if (isSignedOut(error)) void this.services.dialogs.showMessage(error);
        await this.askToTryAgain();
      }
  }

  async untilOnline(): Promise<void> {
    while (!this.services.site.isOnLine()) await this.askToTryAgain();
  }

  async askToTryAgain(): Promise<void> {
    await this.chat.botBubble(texts.failedBotRequest);
    await this.chat.createSelectButtons([texts.tryAgain], false);
    this.chat.withdraw(texts.failedBotRequest);
    await this.chat.botBubble('', 1000);
  }
}
