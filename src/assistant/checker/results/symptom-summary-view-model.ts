import { texts } from '../../../localization';
import { unreadText } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';
import type { BotDetail, BotSummary } from '../../model/bot-summary';
import { inLanguage, type LanguageMap } from '../../model/language-map';
import { BotViews } from '../views';
import type { BotDetailViewModel } from './bot-detail';

export interface MappedCondition {
  name: string;
  /** ICD-10 code */
  icd: string;
}

/** Result of an interview: possible conditions, and the answers that were given. */
export class SymptomSummaryViewModel extends ViewModel {
  readonly summary: BotSummary;
  conditions: MappedCondition[] = [];
  isLoading = false;
  /** Error message, if the possible conditions couldn't be loaded. */
  problem = '';

  /** The summary may come from a message in a conversation, so any of its fields can be missing. */
  constructor(
    private readonly services: Services,
    {
      absent = [],
      dsyn = [],
      labResults = [],
      labResultsInNorm = [],
      present = [],
      specialties = [],
      ...rest
    }: BotSummary,
    /** Name of the person, if it is known. */
    readonly name = '',
  ) {
    super();
    this.summary = plainCopy({ ...rest, absent, dsyn, labResults, labResultsInNorm, present, specialties });
  }

  get gender(): string {
    return this.summary.genderId === 1 ? texts.male : texts.female;
  }

  /** Description of the person that the result is about. */
  get person(): string {
    const { yearOfBirth } = this.summary;
    return [this.name, this.gender, yearOfBirth && `${texts.yearOfBirth} ${yearOfBirth}`].filter(Boolean).join(' · ');
  }

  /** Loads the names of the possible conditions, because the interview returns only their codes. */
  async loadConditions(): Promise<void> {
    const icd = this.summary.dsyn.flatMap(({ icd10 }) => icd10 ?? []);
    this.isLoading = true;
    this.problem = '';
    try {
      const body = { icd, lang: texts._language };
      this.conditions = await this.services.requests.postJSON<MappedCondition[]>('mapIcds', body);
    } catch (error) {
      this.problem = unreadText(error);
    } finally {
      this.isLoading = false;
    }
  }

  onConditionClick({ icd }: MappedCondition): void {
    const { featureParts, viewService } = this.services;
    viewService.navigateToView(BotViews.detail, async (): Promise<BotDetailViewModel> => {
      // A result can also be opened from a conversation, before the code of the records feature is loaded.
      await featureParts.ready('records');
      const { isUnavailable, summaries } = await this.services.medicalInformation.find([icd]);
      if (summaries.length) return { summaries, askDoctor: () => this.askDoctor() };
      throw isUnavailable ? texts.noConditionInfoMessage : texts.offlineModeMessage;
    });
  }

  openSummary(): void {
    this.services.viewService.navigateToView(BotViews.resultSummary, this);
  }

  askDoctor(): void {
    void this.services.moduleService.getModuleByName('messages')?.askDoctorFromAi();
  }
}

/** Returns answers to a question as a text in the user's language. `kind` is "present" for the chosen answers, and
 *  "absent" for all others. */
export const localizeAnswer = ({ answer }: BotDetail, kind: keyof BotDetail['answer']): string =>
  (answer?.[kind] ?? [])
    .map((name) =>
      inLanguage(
        typeof name === 'object' && 'noneOfTheseAnswer' in name
          ? (name.noneOfTheseAnswer as LanguageMap)
          : (name as LanguageMap),
      ),
    )
    .join(', ');
