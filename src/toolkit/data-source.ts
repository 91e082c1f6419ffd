import { toRaw } from 'vue';
import { ObservableObject } from './observable-object';

const uids = new WeakMap<object, string>();
let lastUid = 0;

/** Returns an id for an item. The same object always gets the same id, in every list. Texts and numbers have no id. */
export function uidOf(item: unknown): string | undefined {
  if (typeof item !== 'object' || item === null) return;
  const raw = toRaw(item);
  const uid = uids.get(raw) ?? String(++lastUid);
  uids.set(raw, uid);
  return uid;
}

interface DataSourceEvents<Item> {
  change: { items: readonly Item[] };
}

/** Items of a list. The array isn't copied: `add` and `remove` change the owner's array, and the list shows changes
 *  that the owner makes to it. */
export class DataSource<Item> extends ObservableObject<DataSourceEvents<Item>> {
  items: Item[];
  /** returns false for items that the list leaves out */
  filter?: (item: Item) => boolean;

  constructor(items: Item[] = []) {
    super();
    this.items = items;
  }

  /** Returns the items that the list shows, in their order. */
  view(): readonly Item[] {
    return this.filter ? this.items.filter(this.filter) : this.items;
  }

  at(index: number): Item | undefined {
    return this.view()[index];
  }

  getByUid(uid: string): Item | undefined {
    return this.items.find((item) => uidOf(item) === uid);
  }

  add(...items: Item[]): void {
    this.items.push(...items);
    this.#changed();
  }

  remove(item: Item): void {
    const index = this.items.findIndex((other) => toRaw(other) === toRaw(item));
    if (index < 0) return;
    this.items.splice(index, 1);
    this.#changed();
  }

  replace(items: Item[]): void {
    this.items = items;
    this.#changed();
  }

  #changed(): void {
    (this as DataSource<unknown>).trigger('change', { items: this.view() });
  }
}

/** Items for a list component: a data source, or a plain array. */
export type ListSource<Item> = Item[] | DataSource<Item>;

export const toDataSource = <Item>(source: ListSource<Item>): DataSource<Item> =>
  source instanceof DataSource ? source : new DataSource(source);
