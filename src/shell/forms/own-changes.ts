import { isSameRecord } from '../storage/is-same-record';

/** What a form changes of a record that may have been changed elsewhere since it was opened. */
export interface OwnChanges<Entries> {
  /** what was entered here, and isn't stored yet: all that is to be sent */
  changes: Partial<Entries>;
  /** entries that both have changed, each in its own way */
  disputed: (keyof Entries)[];
}

/** As it would be stored: days as texts, and without the proxies of view models. */
const plain = (value: unknown): unknown => (value === undefined ? value : JSON.parse(JSON.stringify(value)));

const isSame = (one: unknown, other: unknown): boolean => one === other || isSameRecord(plain(one), plain(other));

/** Compares the entries as the form was `opened` with, as they were `entered`, and as the service has them now. */
export function ownChanges<Entries extends object>(
  opened: Entries,
  entered: Entries,
  stored: Entries = opened,
): OwnChanges<Entries> {
  const names = (Object.keys(entered) as (keyof Entries)[]).filter(
    (name) => !isSame(entered[name], opened[name]) && !isSame(entered[name], stored[name]),
  );
  const disputed = names.filter((name) => !isSame(stored[name], opened[name]));
  const changes = Object.fromEntries(names.map((name) => [name, entered[name]])) as Partial<Entries>;
  return { changes, disputed };
}

/** The list as it is to be stored: in the order of the form, without what was removed here or elsewhere, and with what was
 *  added elsewhere at its end. */
export function ownList<Item>(
  opened: readonly Item[],
  entered: readonly Item[],
  stored: readonly Item[],
  keyOf: (item: Item) => unknown = (item) => item,
): Item[] {
  const find = (list: readonly Item[], item: Item) => list.find((other) => keyOf(other) === keyOf(item));
  const own = entered.flatMap((item) => find(stored, item) ?? (find(opened, item) === undefined ? item : []));
  return [...own, ...stored.filter((item) => !find(opened, item) && !find(entered, item))];
}
