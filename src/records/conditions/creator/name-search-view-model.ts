import { texts } from '../../../localization';
import { NameSearch } from '../../../shell/search/name-search';
import type { Services } from '../../../shell/services';

export interface NameSuggestion {
  name: string;
  /** second name, which doctors use */
  rxName?: string;
}

interface Words {
  title: string;
  placeholder: string;
  /** text that explains what the search finds */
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

/** Search for the name of a condition, symptom or treatment. The patient can also use a name that isn't among the
 *  suggestions. */
export class NameSearchViewModel extends NameSearch<NameSuggestion, { add: { name: string } }> {
  readonly words: Words;
  /** True if the patient can go on without a name. Many patients don't know what their condition is called. */
  readonly canSkip: boolean;
  /** Returns whether the patient has already entered something in later steps of the form. If so, the patient is asked
   *  before these entries are lost. The function is missing if the search isn't the first step of a form, for example
   *  if the patient only changes a name. */
  hasUnsavedChanges?(): boolean;

  constructor(
    services: Pick<Services, 'appState' | 'autoCompleteService'>,
    kind: keyof typeof words,
    /** text of the first button, before the typed name: "Add just" for the button "Add just “Flu”" */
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
