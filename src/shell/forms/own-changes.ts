import { isSameRecord } from '../storage/is-same-record';

/** Changes that a form makes to a record. Another device may have changed the record since the form was opened. */
export interface OwnChanges<Entries> {
  /** entries that were changed in this form and aren't stored yet, so they have to be sent */
  changes: Partial<Entries>;
  /** names of entries that were changed both in this form and on another device, to different values */
  disputed: (keyof Entries)[];
}

/** Returns a value as it would be stored: dates as texts, and without the proxies of view models. */
const plain = (value: unknown): unknown => (value === undefined ? value : JSON.parse(JSON.stringify(value)));

const isSame = (one: unknown, other: unknown): boolean => one === other || isSameRecord(plain(one), plain(other));

const isListOfNames = (value: unknown): value is string[] =>
  Array.isArray(value) && value.length > 0 && value.every((item) => typeof item === 'string');

/** Finds the entries that a form has to send. Examples for an entry that was "a" when the form was opened:
 *
 *  | entered | stored now | sent before | result                                             |
 *  | ------- | ---------- | ----------- | -------------------------------------------------- |
 *  | a       | c          | nothing     | nothing is sent: c stays                           |
 *  | b       | a          | anything    | b is sent                                          |
 *  | b       | b          | anything    | nothing is sent: b is stored already               |
 *  | b       | c          | nothing     | b is sent after a question: c is another device's  |
 *  | b       | c          | c           | b is sent without a question: c is from this form  |
 *  | a       | c          | c           | a is sent: the user no longer wants c              |
 *  | a       | a          | c           | nothing is sent: c was never stored                |
 */
export function ownChanges<Entries extends object>(
  opened: Entries,
  entered: Entries,
  stored: Entries = opened,
  /** entries that this form has sent without a clear reply, so they may be stored */
  sent: readonly Partial<Entries>[] = [],
  /** Returns true for an entry that is sent even if the user hasn't changed it. An example is a default value that the
   *  form has filled in, and that is missing in the stored record. */
  isMissing: (name: keyof Entries) => boolean = () => false,
): OwnChanges<Entries> {
  const changes: Partial<Entries> = {};
  const disputed: (keyof Entries)[] = [];
  for (const name of Object.keys(entered) as (keyof Entries)[]) {
    const ofTries = sent.filter((one) => name in one).map((one) => one[name]);
    const isSentFromHere = ofTries.some((value) => isSame(value, stored[name]));
    const isNames = [entered[name], opened[name], stored[name]].some(isListOfNames);
    if ([entered[name], ...ofTries].every((value) => isSame(value, opened[name])) && !isMissing(name)) continue;
    const wanted = isNames ? joined([opened[name], ...ofTries], entered[name], stored[name]) : entered[name];
    if (isSame(wanted, stored[name])) continue;
    changes[name] = wanted as Entries[typeof name];
    if (!isNames && !isSentFromHere && !isSame(stored[name], opened[name])) disputed.push(name);
  }
  return { changes, disputed };
}

/** Merges a list of texts that the user has edited, such as allergies, with the stored list. Another device may have
 *  changed the stored list. `known` contains the list from when the form was opened, and all lists that this form has
 *  sent. It shows which texts were added or removed elsewhere. */
function joined(known: unknown[], entered: unknown, stored: unknown): unknown {
  const [own, theirs, ...lists] = [entered, stored, ...known].map((list) => (list ?? []) as string[]);
  // A text that is in all `known` lists, but no longer stored, was removed elsewhere.
  const isRemovedElsewhere = (item: string) => !theirs!.includes(item) && lists.every((list) => list.includes(item));
  // A stored text that the user hasn't entered, and that is in none of the `known` lists, was added elsewhere.
  const isAddedElsewhere = (item: string) => ![own!, ...lists].some((list) => list.includes(item));
  const all = [...own!.filter((item) => !isRemovedElsewhere(item)), ...theirs!.filter(isAddedElsewhere)];
  return all.length ? all : entered && [];
}
