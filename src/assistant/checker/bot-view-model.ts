/*
 * Runs the symptom checker as a sequence of steps that talk to the patient through one shared
 * chat. `#start` creates a `BotRun` and `#play` awaits its steps in turn; a restart ends that run,
 * clears the chat and plays a new one. The chat service and `#myself` outlive the runs, while
 * answers belong to a single run. The checker closes with one of two events, depending on whether
 * a summary was sent, and `#isOver` keeps the second from following the first.
 */
import { markRaw } from 'vue';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { BACK, ViewModel } from '../../toolkit';
import { DomService } from '../chat/dom-service';
import type { BotSummary } from '../model/bot-summary';
import { type BotPurpose, BotRun, type BotStep } from './bot-run';
import { Myself } from './myself';
import { labResultsStep } from './steps/lab-results-step';
import { latestConditionStep } from './steps/latest-condition-step';
import { openingStep } from './steps/opening-step';
import { personStep } from './steps/person-step';
import { assistantResultStep, botResultStep } from './steps/result-steps';
import { symptomInterviewStep } from './steps/symptom-interview-step';
import { symptomsOrLabsStep } from './steps/symptoms-or-labs-step';
import { symptomsStep } from './steps/symptoms-step';

export interface BotEvents {
  /** Triggered when the patient sends the result to the doctor. */
  'assistant-finish': { summary: BotSummary };
  /** Triggered when the patient has left the chat without sending a result. */
  'assistant-close': object;
}

/** Symptom checker: a chat that ends with possible conditions, or with a summary for the doctor. */
export class BotViewModel extends ViewModel<BotEvents> {
  readonly domService: DomService;
  readonly #myself: Myself;
  #run: BotRun;
  #isOver = false;

  constructor(
    private readonly services: Services,
    readonly purpose: BotPurpose = {},
  ) {
    super();
    // `markRaw` keeps Vue from wrapping the object in a reactive proxy. A class with `#private`
    // fields, such as `BotRun`, fails when its methods are called on a proxy.
    this.#myself = markRaw(new Myself(services, purpose));
    this.domService = new DomService(services);
    // Must come last: the first step starts inside this call and already uses the chat and
    // `#myself`.
    this.#run = this.#start(false);
  }

  get isForDoctor(): boolean {
    return Boolean(this.purpose.thread);
  }

  get title(): string {
    return this.isForDoctor ? texts.assistantViewTitle : texts.botViewTitle;
  }

  onViewShown(): void {
    this.#run.onViewShown();
  }

  hasUnsavedChanges(): boolean {
    return this.#run.hasAnswers;
  }

  /**
   * After `#finish` the flag is already set, so leaving the chat then doesn't also report
   * `assistant-close`. The same holds for a second call.
   */
  override dispose(): void {
    this.#end();
    if (!this.#isOver) this.trigger('assistant-close', {});
    this.#isOver = true;
    super.dispose();
  }

  /**
   * With a condition, symptoms come before lab results; without one, a single step covers both.
   * The thread decides who gets the result: the doctor or the patient.
   */
  get #steps(): BotStep[] {
    const { condition, thread } = this.purpose;
    return [
      ...[openingStep, personStep, latestConditionStep],
      ...(condition ? [symptomsStep, labResultsStep] : [symptomsOrLabsStep]),
      symptomInterviewStep,
      thread ? assistantResultStep : botResultStep,
    ];
  }

  #start(startOver: boolean): BotRun {
    const stage = { restart: () => this.#restart(), finish: (summary: BotSummary) => this.#finish(summary) };
    const run = markRaw(new BotRun(this.services, this.domService, this.purpose, this.#myself, stage, startOver));
    void this.#play(run);
    return run;
  }

  /**
   * Runs synchronously up to the first `await`, before `#run` holds the new run, so it must use
   * its parameter instead of the field.
   */
  async #play(run: BotRun): Promise<void> {
    try {
      for (const step of this.#steps) {
        // From the interview on, leaving would lose answers, whatever earlier steps have set. The
        // flag falls after the last step has resolved.
        if (step === symptomInterviewStep) run.hasAnswers = true;
        await step(run);
      }
      run.hasAnswers = false;
    } catch (error) {
      // An unexpected error ends the sequence. The patient can then only start over, since the
      // steps can't resume in the middle.
      this.services.reports.trackError(error);
      await run.chat.botBubble(texts.failedBotRequest);
      await run.chat.createSelectButtons([texts.botStartOver], false);
      this.#restart();
    }
  }

  #restart(): void {
    // The old run must be ended before the chat is cleared and `#run` is replaced, because `#end`
    // works on the current `#run`.
    this.#end();
    this.domService.clearChat();
    this.#run = this.#start(true);
  }

  #finish(summary: BotSummary): void {
    if (this.#isOver) return;
    this.#isOver = true;
    // Cleared before navigating back, so that `hasUnsavedChanges` no longer reports answers that
    // have just been sent.
    this.#run.hasAnswers = false;
    this.trigger('assistant-finish', { summary });
    this.services.navigation.navigate(BACK);
  }

  /** Stops the current run: the questions and requests that it is waiting for never get an answer. */
  #end(): void {
    this.#run.hasAnswers = false;
    this.domService.endRun();
    this.#run.service.abortAllRequests();
  }
}
