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

/** One allergy, chosen from what the service knows or taken as it was typed. */
export class AddAllergyViewModel extends NameSearch<
  Allergy,
  { allergySuggestionSelected: { allergy: string } },
  Suggestion
> {
  constructor(
    private readonly services: Pick<Services, 'appState' | 'autoCompleteService' | 'navigation'>,
    /** the form below, whose other entries are not saved yet */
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
      // Scripts of editions listen.
      this.trigger('allergySuggestionSelected', { allergy });
    }
    this.services.navigation.navigate(BACK);
  }
}

/** An allergy may have several names. */
export const normalizeAllergySuggestions = (suggestions: Suggestion[]): Allergy[] =>
  suggestions.flatMap(({ names }) => (names?.length ? { name: names.join(' / ') } : []));
