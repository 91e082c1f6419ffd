/*
 * Connects the chat, the stored progress and the questions of a form as one step of a wizard.
 * `load` prepares the chat and starts a run, which continues from the answers stored so far and
 * triggers `done` with its result. A restart clears these answers and starts another run in the
 * same chat. Unsent text is stored by a timer, and once more on leaving.
 */
import { texts } from '../../../localization';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';
import { DomService } from '../../chat/dom-service';
import type { MedicalFormContext } from '../form-context';
import type { MedicalFormSavingService } from '../medical-form-saving-service';
import { doneLabelOf } from './done-label';
import { prepareQuestions } from './prepare-questions';
import { QuestionRun } from './question-run';

/** Chat in which the bot asks the questions of a form. Each answer is stored on the device as soon as it is given. */
export class FillQuestionsViewModel extends ViewModel<StepEvents> implements StepViewModel<MedicalFormContext> {
  readonly domService: DomService;
  formName = '';
  cssClass?: string;
  #context!: MedicalFormContext;
  #questions?: QuestionRun;

  constructor(
    private readonly services: Services,
    private readonly progress: MedicalFormSavingService,
  ) {
    super();
    this.domService = new DomService(services);
    this.domService.allowUndo = true;
  }

  load(view: ViewEntry | undefined, context: MedicalFormContext): void {
    this.#context = context;
    this.formName = context.medicalFormData.formName || texts.medicalFormTitle;
    this.cssClass = context.cssClass;
    this.services.publicNames.ofPage({ domService: this.domService });
    this.domService.clearChat();
    this.services.viewService.navigateToView(view!, this);
    void this.#run();
    // Unsent text is stored twice a second. The timer reads `#questions` at every tick, so after a
    // restart it follows the new run without being set again.
    this.track(() => {
      const timer = setInterval(() => this.#questions?.keepText(), 500);
      return () => clearInterval(timer);
    });
  }

  /** Asks all questions again, but keeps the personal details. */
  async onRestart(): Promise<void> {
    const question = { title: texts.medicalFormRestart, message: texts.restartFormQuestion };
    // Without stored answers there is nothing to lose, so the form starts over without a
    // confirmation.
    const isEmpty = !this.progress.getAnsweredQuestions().length;
    if (!isEmpty && !(await this.services.dialogs.showConfirmWithOptions(question))) return;
    // The answers have to be cleared before `#run`, which reads them as `saved`; otherwise the new
    // run would start with the old answers.
    this.progress.clearAnsweredQuestions();
    this.domService.clearChat();
    void this.#run();
  }

  onNavigateBack(): void {
    // Stores what was typed since the last tick of the timer, while the chat's run hasn't been
    // ended yet.
    this.#questions?.keepText();
    this.domService.endRun();
    this.trigger('view_closed', {});
  }

  async #run(): Promise<void> {
    const { medicalFormData, oldData, patientData } = this.#context;
    this.#questions = new QuestionRun(this.domService, {
      questions: prepareQuestions(medicalFormData.questions ?? [], patientData?.patientProps ?? []),
      earlierForms: oldData,
      doneLabel: doneLabelOf(this.#context),
      pause: 300,
      saved: this.progress.getAnsweredQuestions(),
      progress: this.progress,
    });
    const result = await this.#questions.run();
    this.trigger('done', { result });
  }
}
