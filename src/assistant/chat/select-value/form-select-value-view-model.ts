/*
 * Holds the state of a searchable value list and reports the choice through the `done` event. The
 * search text narrows `foundItems` but leaves `selectedItems` alone, so a choice survives later
 * searches. `toggle` changes the choice, and `onSelect` either sends it or asks the patient to
 * choose something.
 */
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';

/** Lets the user search a list of values, and choose one or several. */
export class FormSelectValueViewModel extends ViewModel<{ done: { text: string; values: string[] } }> {
  searchText = '';
  /** Chosen values, in the order in which they were chosen. */
  selectedItems: string[];
  readonly isSingleSelect: boolean;
  readonly #services: Pick<Services, 'dialogs'>;

  constructor(
    services: Pick<Services, 'dialogs'>,
    readonly allItems: readonly string[],
    isMultiple: boolean,
    chosen: string[] = [],
  ) {
    super();
    this.#services = services;
    this.isSingleSelect = !isMultiple;
    // Copied, so that the caller's array and the choice stay independent.
    this.selectedItems = [...chosen];
  }

  get foundItems(): readonly string[] {
    // A search of spaces counts as empty and shows the whole list.
    const query = this.searchText.trim().toLowerCase();
    return query ? this.allItems.filter((text) => text.toLowerCase().includes(query)) : this.allItems;
  }

  toggle(text: string): void {
    const others = this.selectedItems.filter((selected) => selected !== text);
    // A shorter list means that `text` was chosen before, so this toggle removes it. Otherwise it
    // is added at the end, or replaces the former choice in a single select.
    if (others.length < this.selectedItems.length) this.selectedItems = others;
    else this.selectedItems = this.isSingleSelect ? [text] : [...others, text];
  }

  onSelect(): void {
    const values = plainCopy(this.selectedItems);
    if (values.length) this.trigger('done', { text: values.join(', '), values });
    else void this.#services.dialogs.showMessage(texts.selectValue);
  }
}
