import { texts } from '../../../localization';
import { NameSearch } from '../../../shell/search/name-search';
import type { Services } from '../../../shell/services';

export interface NameSuggestion {
  name: string;
  /** a second name, under which doctors know it */
  rxName?: string;
}

interface Words {
  title: string;
  /** in the field */
  placeholder: string;
  /** what can be found here */
  about: string;
  noMatch: string;
}

const words = {
  condition: (): Words => ({
    title: texts.conditionSectionTitle,
    placeholder: texts.searchForConditionHint,
    about: texts.searchForCondition,
    noMatch: texts.noMatchingConditionsFound,
  }),
  symptom: (): Words => ({
    title: texts.symptom,
    placeholder: texts.searchForSymptomHint,
    about: texts.searchForSuitSymptom,
    noMatch: texts.noMatchingSymptoms,
  }),
  treatmentItem: (): Words => ({
    title: texts.treatment,
    placeholder: texts.searchForTreatmentHint,
    about: texts.searchForSuitTreatment,
    noMatch: texts.noMatchingTreatments,
  }),
};

/** Names a condition, a symptom or a treatment. What nobody suggests is taken as it was typed. */
export class NameSearchViewModel extends NameSearch<NameSuggestion, { add: { name: string } }> {
  readonly words: Words;
  /** Many know what hurts, and not what it is. */
  readonly canSkip: boolean;
  /** It is the first of several steps, and they end with it. */
  hasUnsavedChanges?(): boolean;

  constructor(
    services: Pick<Services, 'appState' | 'autoCompleteService'>,
    kind: keyof typeof words,
    /** stands before the typed name: "Add just" */
    readonly topButtonText: string,
  ) {
    const isCondition = kind === 'condition';
    super(services, { kind, separator: isCondition ? undefined : '; ', read: (found) => found });
    this.words = words[kind]();
    this.canSkip = isCondition;
  }

  addCurrentName(): void {
    this.addSelectedName(this);
  }

  addSelectedName({ name }: Pick<NameSuggestion, 'name'>): void {
    this.trigger('add', { name: name.trim() });
  }

  addEmptyCondition(): void {
    this.trigger('add', { name: '' });
  }
}
