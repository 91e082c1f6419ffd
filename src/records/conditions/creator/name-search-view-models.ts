import { texts } from '../../../localization';
import { NameSearch } from '../../../shell/search/name-search';
import type { Services } from '../../../shell/services';

export interface NameSuggestion {
  name: string;
  /** a second name, under which doctors know it */
  rxName?: string;
}

type Needs = Pick<Services, 'autoCompleteService'>;

/** Names something: a condition, a symptom, a treatment. What nobody suggests is taken as it was typed. */
export class NameSearchViewModel extends NameSearch<NameSuggestion, { add: { name: string } }> {
  constructor(
    services: Needs,
    kind: 'condition' | 'symptom' | 'treatmentItem',
    /** stands before the typed name: "Add just" */
    readonly topButtonText: string,
  ) {
    super(services, { kind, separator: kind === 'condition' ? undefined : '; ', read: (found) => found });
  }

  addCurrentName(): void {
    this.trigger('add', { name: this.name.trim() });
  }

  addSelectedName({ name }: NameSuggestion): void {
    this.trigger('add', { name: name.trim() });
  }
}

export class ConditionNameSearchViewModel extends NameSearchViewModel {
  constructor(services: Needs, topButtonText: string) {
    super(services, 'condition', topButtonText);
  }

  /** Many know what hurts, and not what it is. */
  addEmptyCondition(): void {
    this.trigger('add', { name: '' });
  }
}

/** The name of something that belongs to a condition. */
export abstract class ItemNameSearchViewModel extends NameSearchViewModel {
  abstract readonly title: string;
  abstract readonly searchPlaceholder: string;
  abstract readonly searchText: string;
  abstract readonly noMatchingText: string;
}

export class SymptomNameSearchViewModel extends ItemNameSearchViewModel {
  readonly title = texts.symptom;
  readonly searchPlaceholder = texts.searchForSymptomHint;
  readonly searchText = texts.searchForSuitSymptom;
  readonly noMatchingText = texts.noMatchingSymptoms;

  constructor(services: Needs, topButtonText: string) {
    super(services, 'symptom', topButtonText);
  }
}

export class TreatmentNameSearchViewModel extends ItemNameSearchViewModel {
  readonly title = texts.treatment;
  readonly searchPlaceholder = texts.searchForTreatmentHint;
  readonly searchText = texts.searchForSuitTreatment;
  readonly noMatchingText = texts.noMatchingTreatments;

  constructor(services: Needs, topButtonText: string) {
    super(services, 'treatmentItem', topButtonText);
  }
}
