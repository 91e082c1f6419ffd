import type { Services } from '../../../shell/services';
import { BACK, ViewModel } from '../../../toolkit';
import type { ProfileEditViewModel } from '../profile-edit-view-model';

interface Suggestion {
  names?: string[];
}

const SHORTEST = 3;
const PAUSE = 300;

/** One allergy, chosen from what the service knows or taken as it was typed. */
export class AddAllergyViewModel extends ViewModel {
  name = '';
  isLoadingSuggestions = false;
  isNoMatchingResult = false;
  items: { name: string }[] = [];
  /** The latest search: what an earlier one answers is too late. */
  #search = 0;

  constructor(
    private readonly services: Pick<Services, 'autoCompleteService' | 'navigation'>,
    /** the form below, whose other entries are not saved yet */
    private readonly edit: Pick<ProfileEditViewModel, 'addAllergy'>,
  ) {
    super();
    this.track(() => () => this.#stop());
  }

  get shouldShowListView(): boolean {
    return this.name.trim().length >= SHORTEST;
  }

  onNameChange(name: string): void {
    if (name === this.name) return;
    const wasSame = name.trim() === this.name.trim();
    this.name = name;
    if (wasSame) return;
    this.#stop();
    this.isNoMatchingResult = false;
    this.isLoadingSuggestions = this.shouldShowListView;
    this.items = [];
    if (!this.shouldShowListView) return;
    const search = this.#search;
    setTimeout(() => {
      if (search === this.#search) void this.loadAllergiesSuggestions(name.trim());
    }, PAUSE);
  }

  addCurrentName(): void {
    this.#add(this.name);
  }

  addSelectedName({ name }: { name: string }): void {
    this.#add(name);
  }

  cancel(): void {
    this.services.navigation.navigate(BACK);
  }

  async loadAllergiesSuggestions(text: string): Promise<void> {
    const { autoCompleteService } = this.services;
    const search = this.#search;
    const show = (suggestions: Suggestion[]) => {
      if (search !== this.#search) return;
      this.isLoadingSuggestions = false;
      this.items = normalizeAllergySuggestions(suggestions);
      this.isNoMatchingResult = !this.items.length;
    };
    const options = autoCompleteService.getSearchOptions(text, text.length);
    await autoCompleteService.performRequest<Suggestion>(options, 'allergy', show, () => show([]));
  }

  #add(allergy: string): void {
    if (allergy.trim()) this.edit.addAllergy(allergy);
    this.services.navigation.navigate(BACK);
  }

  #stop(): void {
    this.#search++;
    this.services.autoCompleteService.abort();
  }
}

/** An allergy may have several names. */
export const normalizeAllergySuggestions = (suggestions: Suggestion[]): { name: string }[] =>
  suggestions.flatMap(({ names }) => (names?.length ? { name: names.join(' / ') } : []));
