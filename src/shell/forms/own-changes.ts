import { plainCopy } from '../../toolkit';
import { isSameRecord } from '../storage/is-same-record';

/** What a form changes of a record that may have been changed elsewhere since it was opened. */
export interface OwnChanges<Entries> {
  /** what was entered here, and isn't stored yet: all that is to be sent */
  changes: Partial<Entries>;
  /** entries that both have changed, each in its own way: nobody's text is replaced without a question */
  disputed: (keyof Entries)[];
}

const isSame = (one: unknown, other: unknown): boolean =>
  one === other || isSameRecord(plainCopy(one), plainCopy(other));

/** Compares the entries as the form was `opened` with, as they were `entered`, and as the service has them now. */
export function ownChanges<Entries extends object>(
  opened: Entries,
  entered: Entries,
  stored: Entries,
): OwnChanges<Entries> {
  const names = (Object.keys(entered) as (keyof Entries)[]).filter(
    (name) => !isSame(entered[name], opened[name]) && !isSame(entered[name], stored[name]),
  );
  const disputed = names.filter((name) => !isSame(stored[name], opened[name]));
  const changes = Object.fromEntries(names.map((name) => [name, entered[name]])) as Partial<Entries>;
  return { changes, disputed };
}

/** The list as it is to be stored: the service's, with what was added here and without what was removed here. */
export function ownList<Item>(
  opened: readonly Item[],
  entered: readonly Item[],
  stored: readonly Item[],
  keyOf: (item: Item) => unknown = (item) => item,
): Item[] {
  const isIn = (list: readonly Item[], item: Item) => list.some((other) => keyOf(other) === keyOf(item));
  const added = entered.filter((item) => !isIn(opened, item) && !isIn(stored, item));
  return [...stored.filter((item) => isIn(entered, item) || !isIn(opened, item)), ...added];
}
