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

/** Finds the entries that a form has to send. Compares three versions: the entries when the form was `opened`, as the
 *  user has `entered` them, and as the service has `stored` them now. `sent`: entries that this form has sent before,
 *  so that the service may have stored them. `isMissing` returns whether an entry counts as changed here even if the
 *  user hasn't touched it, for example because the service has no value for it yet.
 *
 *  | changed here    | changed there | sent before | result                                          |
 *  | --------------- | ------------- | ----------- | ----------------------------------------------- |
 *  | no              | to c          | no          | nothing is sent: c stays                        |
 *  | to b            | no            | anything    | b is sent                                       |
 *  | to b            | to b          | anything    | nothing is sent: b is stored already            |
 *  | to b            | to c          | no          | b is sent, after a question                     |
 *  | to b            | to c          | c           | b is sent without a question: c came from here  |
 *  | to c, then back | to c          | c           | the first value is sent again                   |
 *  | to c, then back | no            | c           | nothing is sent: c has never arrived            |
 *  | a name added    | a name added  | anything    | the list is sent with both names                |
 */
export function ownChanges<Entries extends object>(
  opened: Entries,
  entered: Entries,
  stored: Entries = opened,
  sent: readonly Partial<Entries>[] = [],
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

/** Merges two versions of a list of names: the `entered` one of this form and the `stored` one. The names keep the
 *  order of the form. `known` contains older versions: the list as it was when the form was opened, and each list that
 *  this form has sent. If all of them contain a name that `stored` lacks, another device has removed it. If only
 *  `stored` contains a name, another device has added it, and it follows at the end. */
function joined(known: unknown[], entered: unknown, stored: unknown): unknown {
  const [own, theirs, ...lists] = [entered, stored, ...known].map((list) => (list ?? []) as string[]);
  const isRemovedElsewhere = (item: string) => !theirs!.includes(item) && lists.every((list) => list.includes(item));
  const isAddedElsewhere = (item: string) => ![own!, ...lists].some((list) => list.includes(item));
  const all = [...own!.filter((item) => !isRemovedElsewhere(item)), ...theirs!.filter(isAddedElsewhere)];
  return all.length ? all : entered && [];
}
