import { texts } from '../../../localization';
import { readNumber } from '../../../shell/forms/read-number';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { FormViewModel } from '../../../toolkit';
import type { CaseAnswers } from '../../model/case-answers';
import type { AdditionalQuestion } from './additional-questions';
import type { QuestionsContext } from './additional-questions-wizard';

const MALE = 1;

/** One question about the person whom the case is about. */
export class AdditionalQuestionViewModel extends FormViewModel<StepEvents> implements StepViewModel<QuestionsContext> {
  questionText = '';
  selectedValue?: unknown;
  /** True if the patient's own answer is already selected. The question about the sex then asks the patient to confirm
   *  it. */
  isToConfirm = false;
  /** Typed answer, for questions without a list of answers. */
  entry = '';

  constructor(
    readonly questionInfo: AdditionalQuestion,
    private readonly services: Pick<Services, 'viewService'>,
  ) {
    super();
  }

  get selectItems(): { text: string; value: unknown }[] {
    const { answers } = this.questionInfo;
    return (answers?.() ?? []).map(({ key = '', text, value }) => ({ text: text || textOf(key), value }));
  }

  load(view: ViewEntry | undefined, context: QuestionsContext): void {
    const { key, property } = this.questionInfo;
    this.questionText = questionTextOf(key, context);
    // An answer that was given earlier in these steps has priority over the one in the profile.
    const known = context.askForMyself ? (context.profile as CaseAnswers | undefined)?.[property] : undefined;
    this.selectedValue = context[property] ?? known;
    const isAnswer = this.selectItems.some(({ value }) => value === this.selectedValue);
    this.isToConfirm = isAnswer && Boolean(context.askForMyself);
    if (!this.questionInfo.answers) this.entry = `${this.selectedValue ?? ''}`;
    this.services.viewService.navigateToView(view!, this);
  }

  onSelect({ value }: { value: unknown }): void {
    const { isValid, key, property } = this.questionInfo;
    if (isValid && !isValid(value)) {
      this.refuse('entry', textOf(`${key}Invalid`));
      return;
    }
    // A change of `askForMyself` means another person, so the answers about sex and year of birth are deleted.
    const others =
      property === 'askForMyself' && value !== this.selectedValue ? { sex: undefined, birthYear: undefined } : {};
    this.selectedValue = value;
    this.trigger('done', { result: { ...others, [property]: value } });
  }

  onEntered(): void {
    this.onSelect({ value: readNumber(this.entry) });
  }

  override onNavigateBack(): void {
    super.onNavigateBack();
    this.trigger('view_closed', {});
  }

  protected override fail(): void {}
}

const textOf = (key: string): string => (texts as object as Record<string, string>)[key] ?? '';

function questionTextOf(key: AdditionalQuestion['key'], { askForMyself, sex }: QuestionsContext): string {
  if (key === 'askingFor') return texts.askingFor;
  if (key === 'askGender') return askForMyself ? texts.whatGender : texts.guestGender;
  if (askForMyself) return textOf(`${key}_myself`);
  return textOf(`${key}_${sex === MALE ? 'him' : 'her'}`);
}
