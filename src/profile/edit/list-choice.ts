import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';
import type { NamedEntry } from '../model/patient-profile';

const isSame = (one: unknown, other: unknown): boolean => String(one ?? '') === String(other ?? '');

/** Choice of one entry from a list. Until the list has loaded, only the stored entry can be chosen. */
export class ListChoice extends ObservableObject {
  entries: NamedEntry[];
  /** id of the chosen entry; empty if there is none */
  id: string;
  isVisible = false;
  /** true after the list has loaded */
  isEnabled = false;
  readonly #stored?: NamedEntry | null;
  /** id of the entry that was stored or selected automatically, not chosen by the user */
  #usual: string;

  constructor(stored?: NamedEntry | null) {
    super();
    this.#stored = stored;
    this.id = stored?.id ?? '';
    this.#usual = this.id;
    this.entries = stored?.id ? [stored] : [{ id: '', name: texts.notSet }];
  }

  get isTouched(): boolean {
    return !isSame(this.id, this.#usual);
  }

  get options(): { text: string; value: string }[] {
    return this.entries.map(({ id, name }) => ({ text: name, value: id }));
  }

  get chosen(): NamedEntry | null {
    if (!this.id) return null;
    // Returns the entry as it was stored, because the loaded list may have its name in another language.
    if (isSame(this.#stored?.id, this.id)) return this.#stored!;
    const { id, name = '' } = this.entries.find((entry) => isSame(entry.id, this.id)) ?? { id: this.id };
    return { id, name };
  }

  /** Returns the entry that the user has chosen, or else the stored one. */
  get entry(): NamedEntry | null {
    return this.isTouched ? this.chosen : (this.#stored ?? null);
  }

  /** Shows the entries of the loaded list. If the selected entry isn't in the list, selects the first one. */
  offer(entries: NamedEntry[]): void {
    if (!entries.length) return;
    const known = entries.find(({ id }) => isSame(id, this.id)) ?? entries[0]!;
    this.entries = entries;
    if (this.isTouched) this.id = known.id;
    else this.suggest(known.id);
    this.isEnabled = true;
  }

  /** Selects an entry that doesn't count as the user's own choice. */
  suggest(id: string): void {
    this.id = id;
    this.#usual = id;
  }
}
