import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';
import type { NamedEntry } from '../model/patient-profile';

const isSame = (one: unknown, other: unknown): boolean => String(one ?? '') === String(other ?? '');

/** One entry of a list that comes later. Until then there is only the stored one to choose. */
export class ListChoice extends ObservableObject {
  entries: NamedEntry[];
  /** id of the chosen entry; empty when there is none */
  id: string;
  isVisible = false;
  /** the list has come */
  isEnabled = false;
  readonly #stored?: NamedEntry | null;
  /** what is chosen without anybody's doing */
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

  /** As it is stored. The name that is known stays: in another language the list has another one. */
  get chosen(): NamedEntry | null {
    if (!this.id) return null;
    if (isSame(this.#stored?.id, this.id)) return this.#stored!;
    const { id, name = '' } = this.entries.find((entry) => isSame(entry.id, this.id)) ?? { id: this.id };
    return { id, name };
  }

  /** What somebody has chosen, else what is stored. */
  get entry(): NamedEntry | null {
    return this.isTouched ? this.chosen : (this.#stored ?? null);
  }

  /** What is no longer offered can't stay chosen. */
  offer(entries: NamedEntry[]): void {
    if (!entries.length) return;
    const known = entries.find(({ id }) => isSame(id, this.id)) ?? entries[0]!;
    this.entries = entries;
    if (this.isTouched) this.id = known.id;
    else this.suggest(known.id);
    this.isEnabled = true;
  }

  /** Shows an entry that nobody has chosen. */
  suggest(id: string): void {
    this.id = id;
    this.#usual = id;
  }
}
