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

const isListOfNames = (value: unknown): value is string[] =>
  Array.isArray(value) && value.length > 0 && value.every((item) => typeof item === 'string');

/** Compares the entries as the form was `opened` with, as they were `entered`, and as the service has them now. `sent`: what
 *  went out from here before, so that the record may say it. `isMissing`: whether the record has no such entry yet.
 *
 *  | changed here | there    | sent before | then                                      |
 *  | ------------ | -------- | ----------- | ----------------------------------------- |
 *  | no           | to c     | no          | left: c stays                             |
 *  | to b         | no       | anything    | b is sent                                 |
 *  | to b         | to b     | anything    | left: it says so already                  |
 *  | to b         | to c     | no          | b is sent, after a question               |
 *  | to b         | to c     | c           | b is sent: c came from here               |
 *  | and back     | to c     | c           | what it said first is sent                |
 *  | and back     | no       | c           | left: c has never arrived                 |
 *  | a name added | one, too | anything    | joined: both are in the list that is sent |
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

/** A list of names as it is to be stored: in the order of the form, without what was removed here or elsewhere, and with what
 *  was added elsewhere at its end. `known`: the list as it was opened, and as it was sent from here. */
function joined(known: unknown[], entered: unknown, stored: unknown): unknown {
  const [own, theirs, ...lists] = [entered, stored, ...known].map((list) => (list ?? []) as string[]);
  const isRemovedElsewhere = (item: string) => !theirs!.includes(item) && lists.every((list) => list.includes(item));
  const isAddedElsewhere = (item: string) => ![own!, ...lists].some((list) => list.includes(item));
  const all = [...own!.filter((item) => !isRemovedElsewhere(item)), ...theirs!.filter(isAddedElsewhere)];
  return all.length ? all : entered && [];
}
