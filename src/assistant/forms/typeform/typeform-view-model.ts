import { texts } from '../../../localization';
import type { BackReplacement } from '../../../shell/navigation/section-history';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { BACK, ViewModel } from '../../../toolkit';
import { DomService } from '../../chat/dom-service';
import type { MedicalFormContext } from '../form-context';
import type { MedicalFormSavingService } from '../medical-form-saving-service';
import { doneLabelOf } from '../questions/done-label';
import { type PreparedQuestion, prepareQuestions } from '../questions/prepare-questions';
import { QuestionRun } from '../questions/question-run';
import { inUserLanguage, type TypeformQuestion } from './typeform-question';

/** Form that shows each question on its own page, and not in a chat. */
export class TypeformViewModel extends ViewModel<StepEvents> implements StepViewModel<MedicalFormContext> {
  readonly domService: DomService;
  formName = '';
  canSkip = false;
  questions: (PreparedQuestion & TypeformQuestion)[] = [];
  /** True if the button that closes the form was pressed. Going back must then not lead through the earlier pages. */
  #isClosing = false;
  #isDone = false;

  constructor(
    private readonly services: Services,
    private readonly progress: MedicalFormSavingService,
  ) {
    super();
    this.domService = new DomService(services);
  }

  /** Current question. Undefined on the last page, which ends the form. */
  get question(): TypeformQuestion | undefined {
    return this.questions[this.domService.questionIndex];
  }

  get canGoBack(): boolean {
    return this.domService.groups.some(({ side }) => side === 'client');
  }

  load(view: ViewEntry | undefined, context: MedicalFormContext): void {
    const { medicalFormData, patientData } = context;
    this.formName = medicalFormData.formName || texts.medicalFormTitle;
    this.canSkip = Boolean(medicalFormData.formOptions?.canSkip);
    const questions = (medicalFormData.questions ?? []).map(inUserLanguage);
    this.questions = prepareQuestions(questions, patientData?.patientProps ?? []);
    this.domService.clearChat();
    this.services.viewService.navigateToView(view!, this);
    void this.#run(context);
  }

  close(): void {
    this.#isClosing = true;
    this.services.navigation.navigate(BACK);
  }

  /** Makes "Back" lead through the earlier pages before it leaves the form. */
  replaceBackView(): BackReplacement {
    const isLeaving = this.#isClosing || !this.hasUnsavedChanges();
    this.#isClosing = false;
    if (isLeaving) return undefined;
    this.domService.onUndo();
    return { keepOldView: true };
  }

  hasUnsavedChanges(): boolean {
    return this.canGoBack && !this.#isDone;
  }

  onNavigateBack(): void {
    this.domService.endRun();
    this.trigger('view_closed', {});
  }

  async #run(context: MedicalFormContext): Promise<void> {
    const run = new QuestionRun(this.domService, {
      questions: this.questions,
      earlierForms: context.oldData,
      doneLabel: doneLabelOf(context),
      pause: 0,
      saved: this.progress.getAnsweredQuestions(),
    });
    const result = await run.run();
    // Stores the answers on the device, so that they aren't lost if sending them to the service fails.
    this.progress.keepQuestions(run.answered);
    this.#isDone = true;
    this.trigger('done', { result });
  }
}
