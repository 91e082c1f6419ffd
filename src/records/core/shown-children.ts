import { format, parseDate, texts } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';

interface Child {
  _id: string;
  name: string;
  isActive: boolean;
  dateUpdated: IsoDate;
  dateCompleted?: IsoDate;
}

/** Returns the date on which a record ended: the day that the patient has chosen, or else the date of its last
 *  change. */
export const endOf = ({ dateCompleted, dateUpdated }: Pick<Child, 'dateCompleted' | 'dateUpdated'>): Date | null =>
  parseDate(dateCompleted ?? dateUpdated);

/** Returns one record for each name, because a symptom that comes back is stored as a new record. */
export function shownChildren<Item extends Child>(children: readonly Item[]): Item[] {
  const byName = new Map<string, Item>();
  for (const child of children) {
    const name = child.name.trim().toLowerCase();
    const shown = byName.get(name);
    if (!shown || isBetter(child, shown)) byName.set(name, child);
  }
  return [...byName.values()];
}

function isBetter(child: Child, than: Child): boolean {
  if (child.isActive !== than.isActive) return child.isActive;
  return !child.isActive && Number(endOf(child)) > Number(endOf(than));
}

/** Returns the other child records with the same name: the other occurrences of a symptom or treatment item. */
export const pastOccurrences = <Item extends Child>(children: readonly Item[], child: Item): Item[] =>
  children.filter(({ _id, name }) => _id !== child._id && name.toLowerCase() === child.name.toLowerCase());

const isNamed = (name: string) => (child: Pick<Child, 'isActive' | 'name'>) =>
  child.isActive && child.name.toLowerCase() === name.trim().toLowerCase();

/** Returns an error text if an active record has this name. Lists show only one record for each name, so a second
 *  active record would be hidden. */
export const nameRefusal = (
  children: readonly Pick<Child, 'isActive' | 'name'>[],
  name: string,
  kind: 'symptom' | 'treatment',
): string => (children.some(isNamed(name)) ? format(texts.alreadyAddedItem, texts[`${kind}Lower`]) : '');
