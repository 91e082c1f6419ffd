import { format, texts } from '../../localization';
import { plainCopy, type Step, type ViewModel } from '../../toolkit';
import { KeyedQueue } from '../requests/keyed-queue';
import { isRefused } from '../requests/request-error';
import type { ShellServices } from '../services';
import { ownChanges } from './own-changes';

/** Form that reads its record again before each save, because another device may have changed the record. */
export interface RecordForm<Entries extends object, Item = Entries> {
  /** entries of the record when the form was opened, or when this form has last saved them */
  opened: Entries;
  readonly entered: Entries;
  /** Converts a record to the entries of the form. Not needed if both have the same fields. */
  entriesOf?(record: Item): Entries;
  /** reads the record from the service */
  readStored(): Promise<Item>;
  /** Sends the changes to the service. `stored` is the whole record as the service has it now. Some requests must
   *  contain all of it. */
  saveChanges(changes: Partial<Entries>, stored: Item): Promise<unknown>;
  /** For each field, a function that puts the stored entry into words. If another device has changed the field
   *  meanwhile, the form shows this text in the question whether to replace that change. If the text is empty, the form
   *  replaces the change without asking. */
  readonly words?: { [Name in keyof Entries]?: (entry: Entries[Name]) => string };
  /** question to ask, in place of the usual one, before another device's change is replaced */
  readonly replacingQuestion?: { message: string; confirmButtons: string };
  /** Returns whether this entry is saved even if the user hasn't changed it, for example because the stored record
   *  lacks it. */
  isMissing?(name: keyof Entries): boolean;
  /** entries that were sent without a clear reply, so the record may contain them */
  unanswered?: Partial<Entries>[];
}

/** Keyed queue: forms of the same kind save one after the other, because they usually change the same record. */
const saves = new KeyedQueue();

/** Use this function in `RecordForm.words` for entries that are chosen and not typed, such as dates. The form asks the
 *  user before it replaces a text from another device. This function returns an empty text, so the form doesn't ask. */
export const chosen = () => '';

export function hasOwnChanges<Entries extends object, Item>(form: RecordForm<Entries, Item>): boolean {
  const { changes } = ownChanges(form.opened, form.entered);
  const isMissing = (name: string) => form.isMissing?.(name as keyof Entries);
  return Boolean(form.unanswered || Object.keys(changes).length) || Object.keys(form.entered).some(isMissing);
}

/** Saves the changes in the form. If another device has changed the same fields in the meantime, the user is asked
 *  whether the form's texts may replace those from the other device. Resolves with false if the user doesn't want that
 *  and goes on editing. */
export async function saveOwnChanges<Entries extends object, Item>(
  form: RecordForm<Entries, Item>,
  services: Pick<ShellServices, 'dialogs' | 'loadingTool'>,
  /** stored texts that the user has already agreed to replace, so that the same question isn't asked twice */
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

/** Saves a form like `saveOwnChanges`. Resolves with a function that leaves the form, or with false if the user goes on
 *  editing. */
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

/** Returns the text in an entry: the entry itself, or the field `text` of a box on a PDF page. */
const writtenIn = (entry: unknown): string => [entry, Object(entry).text].find((one) => typeof one === 'string') ?? '';
