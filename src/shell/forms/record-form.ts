import { format, texts } from '../../localization';
import { plainCopy, type Step, type ViewModel } from '../../toolkit';
import { InOrder } from '../requests/in-order';
import { isRefused } from '../requests/request-error';
import type { ShellServices } from '../services';
import { ownChanges } from './own-changes';

/** A view model in which a stored record is changed. Another device may change the record while it is open, and an answer may
 *  get lost: then nobody knows what the record says before it is read again. */
export interface RecordForm<Entries extends object, Item = Entries> {
  /** What the record says, as far as the form knows: what it began with, and then what it has saved. */
  opened: Entries;
  readonly entered: Entries;
  /** What the form would say of a record; left out where the record says it in the same way. */
  entriesOf?(record: Item): Entries;
  /** the record as the service has it now */
  readStored(): Promise<Item>;
  /** `stored`: for a record that the service takes as a whole */
  saveChanges(changes: Partial<Entries>, stored: Item): Promise<unknown>;
  /** No text is replaced without a question; of all else the newest choice counts. Here stand the exceptions: texts that were
   *  only chosen, and what people read of other entries that are typed. */
  readonly words?: { [Name in keyof Entries]?: (entry: Entries[Name]) => string };
  /** What is asked before that, where it isn't the usual question. */
  readonly replacingQuestion?: { message: string; confirmButtons: string };
  /** Whether the record has no such entry yet, and gets what the form shows. */
  isMissing?(name: keyof Entries): boolean;
  /** What was sent from here without an answer: the record may say it. */
  unanswered?: Partial<Entries>[];
}

/** By the kind of form: what was sent may outlast its form, and the next one is about the same record as a rule. */
const saves = new InOrder();

/** For a text that was only chosen: nobody asks before it is replaced. */
export const chosen = () => '';

export function hasOwnChanges<Entries extends object, Item>(form: RecordForm<Entries, Item>): boolean {
  const { changes } = ownChanges(form.opened, form.entered);
  const isMissing = (name: string) => form.isMissing?.(name as keyof Entries);
  return Boolean(form.unanswered || Object.keys(changes).length) || Object.keys(form.entered).some(isMissing);
}

/** Sends what was changed here, onto the record as the service has it at this moment. Answers false when the user has read
 *  what another device has stored, and goes on in the form. `replaced`: what they have read and want to replace. */
export async function saveOwnChanges<Entries extends object, Item>(
  form: RecordForm<Entries, Item>,
  services: Pick<ShellServices, 'dialogs' | 'loadingTool'>,
  replaced = '',
): Promise<boolean> {
  const { dialogs, loadingTool } = services;
  if (hasOwnChanges(form)) {
    const record = await loadingTool.guardSlowSave(saves.do([form.constructor], () => form.readStored()));
    const stored = form.entriesOf?.(record) ?? (record as unknown as Entries);
    const entered = plainCopy(form.entered);
    const isMissing = (name: keyof Entries) => form.isMissing?.(name) ?? false;
    const { changes, disputed } = ownChanges(form.opened, entered, stored, form.unanswered, isMissing);
    const theirs = disputed.flatMap((name) => (form.words?.[name] ?? writtenIn)(stored[name]) || []).join('\n');
    if (theirs && theirs !== replaced) {
      const question = form.replacingQuestion ?? {
        message: format(texts.changedElsewhere, theirs),
        confirmButtons: texts.changedElsewhereButtons,
      };
      return (await dialogs.showConfirmWithOptions(question)) && saveOwnChanges(form, services, theirs);
    }
    if (Object.keys(changes).length) await loadingTool.guardSlowSave(send(form, changes, entered, record));
    form.opened = entered;
    form.unanswered = undefined;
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
    await saves.do([form.constructor], () => form.saveChanges(changes, record));
  } catch (error) {
    const isSent = ([name]: [string, unknown]) => name in changes;
    const entries = Object.fromEntries(Object.entries(entered).filter(isSent)) as Partial<Entries>;
    if (!isRefused(error)) form.unanswered = [...(form.unanswered ?? []), entries];
    throw error;
  }
}

/** Numbers, days and switches aren't typed. */
const writtenIn = (entry: unknown): string => [entry, Object(entry).text].find((one) => typeof one === 'string') ?? '';
