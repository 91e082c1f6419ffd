import { toRaw } from 'vue';
import { ObservableObject } from './observable-object';

const uids = new WeakMap<object, string>();
let lastUid = 0;

/** Names an item for as long as it lives, in every list. A plain value has no name of its own. */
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

/** The items of a list. It works on the owner's own array: what one adds or removes, the other sees. */
export class DataSource<Item> extends ObservableObject<DataSourceEvents<Item>> {
  items: Item[];
  /** Leaves out the items for which it answers false. */
  filter?: (item: Item) => boolean;

  constructor(items: Item[] = []) {
    super();
    this.items = items;
  }

  /** What the list shows, in its order. */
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

/** Lists take an array as well. */
export type ListSource<Item> = Item[] | DataSource<Item>;

export const toDataSource = <Item>(source: ListSource<Item>): DataSource<Item> =>
  source instanceof DataSource ? source : new DataSource(source);
