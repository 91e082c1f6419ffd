import { format, parseDate, texts } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';

interface Child {
  _id: string;
  name: string;
  isActive: boolean;
  dateUpdated: IsoDate;
  dateCompleted?: IsoDate;
}

/** When something ended: the day that was chosen, else its last change. */
export const endOf = ({ dateCompleted, dateUpdated }: Pick<Child, 'dateCompleted' | 'dateUpdated'>): Date | null =>
  parseDate(dateCompleted ?? dateUpdated);

/** What came back is there once for each time. Of those with one name the list shows the one that lasts, else the one
 *  that ended last. */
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

/** The other times that it occurred. */
export const pastOccurrences = <Item extends Child>(children: readonly Item[], child: Item): Item[] =>
  children.filter(({ _id, name }) => _id !== child._id && name.toLowerCase() === child.name.toLowerCase());

const isNamed = (name: string) => (child: Pick<Child, 'isActive' | 'name'>) =>
  child.isActive && child.name.toLowerCase() === name.trim().toLowerCase();

/** Two rows of one name could not be told apart. Answers what the patient reads when an active one has the name already. */
export const nameRefusal = (
  children: readonly Pick<Child, 'isActive' | 'name'>[],
  name: string,
  kind: 'symptom' | 'treatment',
): string => (children.some(isNamed(name)) ? format(texts.alreadyAddedItem, texts[`${kind}Lower`]) : '');
