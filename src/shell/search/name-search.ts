import { ViewModel } from '../../toolkit';
import { unreadText } from '../requests/request-error';
import type { ShellServices } from '../services';

const SHORTEST = 3;
const PAUSE = 300;

interface Source<Found, Item> {
  /** kind of name, such as "condition" or "allergy" */
  kind: string;
  /** Separator between several names in the input. Only the text after the last separator is searched. */
  separator?: string;
  read(found: Found[]): Item[];
}

/** Searches names while the user types. A search starts from three letters on, when the user pauses (debounce). */
export class NameSearch<Item extends object, Events extends object = object, Found = Item> extends ViewModel<Events> {
  name = '';
  items: Item[] = [];
  isLoadingSuggestions = false;
  isNoMatchingResult = false;
  /** Text for the user if the last search has failed. */
  problem = '';
  /** Number of the latest search. Results of earlier ones are ignored. */
  #search = 0;

  constructor(
    private readonly searchServices: Pick<ShellServices, 'appState' | 'autoCompleteService'>,
    private readonly source: Source<Found, Item>,
  ) {
    super();
    this.track(() => () => this.#stop());
    // Repeats a failed search when the connection is back, or when the patient returns to the application.
    this.track(() => searchServices.appState.bind('running', () => this.problem && void this.#ask(this.name.trim())));
  }

  /** True if the text is long enough for a search. */
  get shouldShowListView(): boolean {
    return this.name.trim().length >= SHORTEST;
  }

  onNameChange(name: string): void {
    const isSame = name.trim() === this.name.trim();
    this.name = name;
    if (isSame) return;
    this.#stop();
    this.isNoMatchingResult = false;
    this.problem = '';
    this.isLoadingSuggestions = this.shouldShowListView;
    this.items = [];
    if (!this.shouldShowListView) return;
    const search = this.#search;
    setTimeout(() => {
      if (search === this.#search) void this.#ask(name.trim());
    }, PAUSE);
  }

  async #ask(text: string): Promise<void> {
    const { autoCompleteService } = this.searchServices;
    const { kind, read, separator } = this.source;
    const search = this.#search;
    const show = (found: Found[], error?: unknown) => {
      if (search !== this.#search) return;
      this.problem = error ? unreadText(error) : '';
      this.isLoadingSuggestions = false;
      this.items = read(found);
      this.isNoMatchingResult = !this.items.length;
    };
    const options = autoCompleteService.getSearchOptions(text, text.length, separator);
    await autoCompleteService.performRequest<Found>(options, kind, show, (error) => show([], error));
  }

  #stop(): void {
    this.#search++;
    this.searchServices.autoCompleteService.abort();
  }
}
