import { toRaw } from 'vue';
import { format, texts } from '../../localization';
import { plainCopy, type Step, type ViewModel } from '../../toolkit';
import { untilSettled } from '../requests/record-sender';
import { isRefused } from '../requests/request-error';
import type { ShellServices } from '../services';
import { ownChanges } from './own-changes';

/** A view model in which a stored record is changed. Another device may change the record while it is open, and an answer may
 *  get lost: then nobody knows what the record says before it is read again. */
export interface RecordForm<Entries extends object, Item = Entries> {
  /** What the record says, as far as the form knows: what it began with, and then what it has saved. */
  opened: Entries;
  readonly entered: Entries;
  /** what the form would say of a record */
  entriesOf(record: Item): Entries;
  /** the record as the service has it now */
  readStored(): Promise<Item>;
  /** `stored`: for a record that the service takes as a whole */
  saveChanges(changes: Partial<Entries>, stored: Item): Promise<unknown>;
  /** No text is replaced without a question; of all else the newest choice counts. Here stand the exceptions: texts that were
   *  only chosen, and what people read of other entries that are typed. */
  readonly words?: { [Name in keyof Entries]?: 'chosen' | ((entry: Entries[Name]) => string) };
  /** Whether the record has no such entry yet, and gets what the form shows. */
  isMissing?(name: keyof Entries, record?: Item): boolean;
}

/** What a form has sent without an answer. */
interface Try<Entries = object> {
  entries: Partial<Entries>;
  /** Nothing arrives any more. */
  isSettled: Promise<void>;
}

const unanswered = new WeakMap<object, Try[]>();
const triesOf = <Entries extends object>(form: { entered: Entries }) =>
  (unanswered.get(toRaw(form)) ?? []) as Try<Entries>[];

export function hasOwnChanges<Entries extends object, Item>(form: RecordForm<Entries, Item>): boolean {
  const { entered, opened } = form;
  const isMissing = (name: string) => form.isMissing?.(name as keyof Entries);
  const isChanged = () => Object.keys(ownChanges(opened, entered).changes).length > 0;
  return triesOf(form).length > 0 || isChanged() || Object.keys(entered).some(isMissing);
}

/** Sends what was changed here, onto the record as the service has it at this moment. Answers false when the user has read
 *  what another device has stored, and goes on in the form. */
export async function saveOwnChanges<Entries extends object, Item>(
  form: RecordForm<Entries, Item>,
  { dialogs, loadingTool }: Pick<ShellServices, 'dialogs' | 'loadingTool'>,
): Promise<boolean> {
  if (hasOwnChanges(form)) {
    const read = async () => {
      await Promise.all(triesOf(form).map(({ isSettled }) => isSettled));
      return form.readStored();
    };
    /** what the user has read and wants to replace */
    let replaced = '';
    for (;;) {
      const record = await loadingTool.guardSlowSave(read());
      const stored = form.entriesOf(record);
      const entered = plainCopy(form.entered);
      const sent = triesOf(form).map(({ entries }) => entries);
      const isMissing = (name: keyof Entries) => form.isMissing?.(name, record) ?? false;
      const { changes, disputed } = ownChanges(form.opened, entered, stored, sent, isMissing);
      const theirs = disputed.flatMap((name) => textOf(form, name, stored[name]) || []).join('\n');
      if (theirs === replaced || !theirs) {
        if (Object.keys(changes).length) await loadingTool.guardSlowSave(send(form, changes, entered, record));
        form.opened = entered;
        unanswered.delete(toRaw(form));
        break;
      }
      const question = {
        message: format(texts.changedElsewhere, theirs),
        confirmButtons: texts.changedElsewhereButtons,
      };
      if (!(await dialogs.showConfirmWithOptions(question))) return false;
      replaced = theirs;
    }
  }
  loadingTool.tellSaved();
  return true;
}

/** The same, as a step of a form that is left once all is stored. */
export const saveAndLeave = async <Entries extends object, Item>(
  form: RecordForm<Entries, Item> & ViewModel,
  services: Pick<ShellServices, 'dialogs' | 'loadingTool' | 'viewService'>,
): Promise<Step | false> => (await saveOwnChanges(form, services)) && (() => services.viewService.leave(form));

async function send<Entries extends object, Item>(
  form: RecordForm<Entries, Item>,
  changes: Partial<Entries>,
  entered: Entries,
  record: Item,
): Promise<void> {
  try {
    await form.saveChanges(changes, record);
  } catch (error) {
    const names = Object.keys(changes) as (keyof Entries)[];
    const entries = Object.fromEntries(names.map((name) => [name, entered[name]])) as Partial<Entries>;
    const sent = { entries, isSettled: untilSettled(error) };
    if (!isRefused(error)) unanswered.set(toRaw(form), [...triesOf(form), sent]);
    throw error;
  }
}

/** As people read it. Numbers, days and switches aren't typed. */
function textOf<Entries extends object>(
  { words = {} }: Pick<RecordForm<Entries>, 'words'>,
  name: keyof Entries,
  entry: Entries[typeof name],
): string {
  const word = words[name];
  if (word === 'chosen') return '';
  return typeof word === 'function' ? word(entry) : writtenIn(entry);
}

function writtenIn(entry: unknown): string {
  const { text } = Object(entry) as { text?: unknown };
  return [entry, text].find((one) => typeof one === 'string') ?? '';
}
