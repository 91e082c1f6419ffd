import { format, texts } from '../../localization';
import type { ShellServices } from '../services';
import { ownChanges } from './own-changes';

/** A view model in which a stored record is changed. Another device may change the record while it is open. */
export interface RecordForm<Entries extends object> {
  /** what the form began with */
  readonly opened: Entries;
  readonly entered: Entries;
  /** the same, as the service has it now */
  readStored(): Promise<Entries>;
  /** `stored`: for a record that the service takes as a whole */
  saveChanges(changes: Partial<Entries>, stored: Entries): Promise<unknown>;
  /** What somebody has typed there, as people read it: no text is replaced without a question. Of all else the newest
   *  choice counts. */
  textOf?(name: keyof Entries, stored: Entries): string | undefined;
}

export const hasOwnChanges = <Entries extends object>({ entered, opened }: RecordForm<Entries>): boolean =>
  Object.keys(ownChanges(opened, entered).changes).length > 0;

/** Sends what was changed here, onto the record as the service has it at this moment. Answers false when the user has read
 *  what another device has stored, and goes on in the form. */
export async function saveOwnChanges<Entries extends object>(
  form: RecordForm<Entries>,
  { dialogs, loadingTool }: Pick<ShellServices, 'dialogs' | 'loadingTool'>,
): Promise<boolean> {
  if (hasOwnChanges(form)) {
    const stored = await loadingTool.guardSlowSave(form.readStored());
    const { changes, disputed } = ownChanges(form.opened, form.entered, stored);
    const theirs = disputed.flatMap((name) => form.textOf?.(name, stored) || []).join('\n');
    const question = {
      message: format(texts.changedElsewhere, theirs),
      confirmButtons: texts.changedElsewhereButtons,
    };
    if (theirs && !(await dialogs.showConfirmWithOptions(question))) return false;
    if (Object.keys(changes).length) await loadingTool.guardSlowSave(form.saveChanges(changes, stored));
  }
  loadingTool.tellSaved();
  return true;
}
