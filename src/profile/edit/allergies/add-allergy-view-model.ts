import { NameSearch } from '../../../shell/search/name-search';
import type { Services } from '../../../shell/services';
import { BACK } from '../../../toolkit';
import type { ProfileEditViewModel } from '../profile-edit-view-model';

interface Suggestion {
  names?: string[];
}

interface Allergy {
  name: string;
}

/** Search for an allergy to add. The user selects a known one, or enters any text. */
export class AddAllergyViewModel extends NameSearch<
  Allergy,
  { allergySuggestionSelected: { allergy: string } },
  Suggestion
> {
  constructor(
    private readonly services: Pick<Services, 'appState' | 'autoCompleteService' | 'navigation'>,
    /** form for the profile, to which the chosen allergy is added */
    private readonly edit: Pick<ProfileEditViewModel, 'addAllergy'>,
  ) {
    super(services, { kind: 'allergy', read: normalizeAllergySuggestions });
  }

  addCurrentName(): void {
    this.#add(this.name);
  }

  addSelectedName({ name }: Allergy): void {
    this.#add(name);
  }

  cancel(): void {
    this.services.navigation.navigate(BACK);
  }

  #add(allergy: string): void {
    if (allergy.trim()) {
      this.edit.addAllergy(allergy);
      // Triggers an event that scripts of clinics can handle.
      this.trigger('allergySuggestionSelected', { allergy });
    }
    this.services.navigation.navigate(BACK);
  }
}

/** Returns one item for each suggested allergy. If an allergy has several names, the item shows all of them. */
export const normalizeAllergySuggestions = (suggestions: Suggestion[]): Allergy[] =>
  suggestions.flatMap(({ names }) => (names?.length ? { name: names.join(' / ') } : []));
