import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';
import type { NamedEntry } from '../model/patient-profile';

const isSame = (one: unknown, other: unknown): boolean => String(one ?? '') === String(other ?? '');

/** Choice from a list that loads later. Until then, only the stored entry can be chosen. */
export class ListChoice extends ObservableObject {
  entries: NamedEntry[];
  /** id of the chosen entry; empty if there is none */
  id: string;
  isVisible = false;
  /** true after the list has loaded */
  isEnabled = false;
  readonly #stored?: NamedEntry | null;
  /** id that is selected as long as the user hasn't chosen another one */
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

  /** Returns the chosen entry in the form in which it is stored. An unchanged one keeps its stored name, because the
   *  list may have the name in another language. */
  get chosen(): NamedEntry | null {
    if (!this.id) return null;
    if (isSame(this.#stored?.id, this.id)) return this.#stored!;
    const { id, name = '' } = this.entries.find((entry) => isSame(entry.id, this.id)) ?? { id: this.id };
    return { id, name };
  }

  /** Returns the entry that the user has chosen, or else the stored one. */
  get entry(): NamedEntry | null {
    return this.isTouched ? this.chosen : (this.#stored ?? null);
  }

  /** Offers the entries of the loaded list. If the chosen entry isn't among them, selects the first one. */
  offer(entries: NamedEntry[]): void {
    if (!entries.length) return;
    const known = entries.find(({ id }) => isSame(id, this.id)) ?? entries[0]!;
    this.entries = entries;
    if (this.isTouched) this.id = known.id;
    else this.suggest(known.id);
    this.isEnabled = true;
  }

  /** Selects an entry without counting it as the user's choice. */
  suggest(id: string): void {
    this.id = id;
    this.#usual = id;
  }
}
