import { ViewModel } from '../../toolkit';
import { unreadText } from '../requests/request-error';
import type { ShellServices } from '../services';

const SHORTEST = 3;
const PAUSE = 300;

interface Source<Found, Item> {
  /** what is looked for: "condition", "allergy" */
  kind: string;
  /** Several names may be typed, one after the other: only the last one is looked up. */
  separator?: string;
  read(found: Found[]): Item[];
}

/** A name that is typed, and what the service suggests for it. The third letter asks, once the patient pauses. */
export class NameSearch<Item extends object, Events extends object = object, Found = Item> extends ViewModel<Events> {
  name = '';
  items: Item[] = [];
  isLoadingSuggestions = false;
  isNoMatchingResult = false;
  /** Nobody knows whether there is a match: why. */
  problem = '';
  /** The latest search: what an earlier one answers is too late. */
  #search = 0;

  constructor(
    private readonly searchServices: Pick<ShellServices, 'appState' | 'autoCompleteService'>,
    private readonly source: Source<Found, Item>,
  ) {
    super();
    this.track(() => () => this.#stop());
    // The connection is back, or the patient is.
    this.track(() => searchServices.appState.bind('running', () => this.problem && void this.#ask(this.name.trim())));
  }

  /** The text is long enough to be looked for. */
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
