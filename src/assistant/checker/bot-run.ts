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

/** What the checker was opened for. */
export interface BotPurpose {
  /** to find out what it may be */
  condition?: Condition;
  /** Its doctor gets the outcome. */
  thread?: Pick<PatientThreadViewModel, 'otherParticipant'>;
}

/** What steps can ask of the screen that they run on. */
interface Stage {
  restart(): void;
  /** The outcome leaves for the conversation. */
  finish(summary: BotSummary): void;
}

/** Asks some questions and notes the answers. When the chat is cleared its promises never settle: a step that was left
 *  simply ends. */
export type BotStep = (run: BotRun) => Promise<void>;

/** One run of the checker, with what its steps share. */
export class BotRun {
  readonly service: BotService;
  readonly question = new QuestionService();
  readonly state = newBotState();
  /** Leaving would lose what the patient has told, or the outcome that they haven't seen. */
  hasAnswers = false;
  #onShown?: () => void;

  constructor(
    readonly services: Services,
    readonly chat: DomService,
    readonly purpose: BotPurpose,
    readonly myself: Myself,
    readonly stage: Stage,
    /** The patient wants to begin anew. */
    readonly startOver: boolean,
  ) {
    this.service = new BotService(services, myself.id);
  }

  /** The chat is in sight. What it asks then can take the focus only once the browser has drawn it. */
  onViewShown(): void {
    setTimeout(() => this.#onShown?.());
  }

  /** Opens a view over the chat. Resolves when the patient is back, whichever way they took. */
  async visit<Model extends object>(view: ViewEntry<Model>, viewModel: NoInfer<Model>): Promise<void> {
    const back = new Promise<void>((resolve) => {
      this.#onShown = resolve;
    });
    this.services.viewService.navigateToView(view, viewModel);
    await back;
  }

  /** The bot types until the answer is there. After a failure the patient may try again, as often as they like. */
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
