import type { PatientProfile } from '../../../profile';
import type { Services } from '../../../shell/services';
import { StepWizard } from '../../../shell/steps/step-wizard';
import type { WizardStep } from '../../../shell/steps/wizard-step';
import type { CaseAnswers } from '../../model/case-answers';
import type { NewMessageContext } from '../../new-message/new-message-context';
import { questionViews } from '../views';
import { AdditionalQuestionViewModel } from './additional-question-view-model';
import { type AdditionalQuestion, AdditionalQuestionsConfig } from './additional-questions';

export interface QuestionsContext extends NewMessageContext, CaseAnswers {
  profile?: PatientProfile | null;
  /** True if a family member was already chosen. The question whether the patient asks for themselves is then
   *  skipped. */
  isForFamily?: boolean;
}

/** Steps with questions about the person whom the case is about. Questions that the profile already answers are
 *  skipped. */
export class AdditionalQuestionsWizard extends StepWizard<QuestionsContext> {
  constructor(private readonly all: Services) {
    super(all);
  }

  override start(context: QuestionsContext): void {
    context.name = 'AdditionalQuestionsWizard';
    const { additionalData, childId, specialty } = context;
    const questions = AdditionalQuestionsConfig.getBySpecialty(specialty);
    // Restores the answers of a patient who comes back to these steps.
    Object.assign(context, additionalData);
    context.isForFamily = Boolean(childId && childId !== this.all.user.id);
    if (context.isForFamily) context.askForMyself = false;
    this.steps = [
      { id: 'profile', worker_step: true, work: (run) => this.#readProfile(run) },
      ...questions.map((question) => this.#stepOf(question)),
      { id: 'answers', worker_step: true, work: (run) => this.#takeAnswers(run, questions) },
    ];
    super.start(context);
  }

  /** Finishes the steps. Their result contains only the answers, not the other data of `context`. */
  protected override _done({ additionalData }: QuestionsContext): void {
    this.trigger('done', { result: { additionalData } });
  }

  #stepOf(question: AdditionalQuestion): WizardStep<QuestionsContext> {
    return {
      id: `additionalQuestion_${question.key}`,
      view: questionViews[question.key],
      create: (context) => {
        if (isKnown(question, context)) return;
        return new AdditionalQuestionViewModel(question, this.all);
      },
    };
  }

  async #readProfile(context: QuestionsContext): Promise<void> {
    const { loadingTool, profileService } = this.all;
    // All questions are asked if the profile can't be loaded.
    const reading = profileService.parentProfile().catch(() => null);
    loadingTool.guardSlowRead(reading);
    context.profile = await reading;
  }

  /** Collects the answers, and stores those about the account holder in the profile. */
  async #takeAnswers(context: QuestionsContext, questions: AdditionalQuestion[]): Promise<void> {
    context.additionalData = Object.fromEntries(questions.map(({ property }) => [property, context[property]]));
    const { profile } = context;
    if (!context.askForMyself || !profile) return;
    const changed = questions.filter(
      ({ profileProp, property }) => profileProp && context[property] !== (profile as CaseAnswers)[property],
    );
    const change = Object.fromEntries(changed.map(({ property }) => [property, context[property]]));
    if (!profile.asked) change.asked = true;
    if (!Object.keys(change).length) return;
    const { dialogs, loadingTool, profileService } = this.all;
    await loadingTool
      .guardSlowSave(profileService.updateProfileEntity(change, profile))
      .catch((error) => void dialogs.showMessage(error));
  }
}

/** Returns whether the question can be skipped. An answer from the profile is copied to `context`. */
function isKnown({ property }: AdditionalQuestion, context: QuestionsContext): boolean {
  if (property === 'askForMyself') return Boolean(context.isForFamily);
  const { askForMyself, profile } = context;
  const known = (profile as CaseAnswers | undefined)?.[property];
  if (!askForMyself || !profile?.asked || !known) return false;
  Object.assign(context, { [property]: known });
  return true;
}
