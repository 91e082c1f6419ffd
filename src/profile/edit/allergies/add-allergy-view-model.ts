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
    /** form of the profile, which gets the allergy and may have other unsaved entries */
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
      // Event for scripts of clinics.
      this.trigger('allergySuggestionSelected', { allergy });
    }
    this.services.navigation.navigate(BACK);
  }
}

/** Returns one entry for each allergy, with all its names. */
export const normalizeAllergySuggestions = (suggestions: Suggestion[]): Allergy[] =>
  suggestions.flatMap(({ names }) => (names?.length ? { name: names.join(' / ') } : []));
