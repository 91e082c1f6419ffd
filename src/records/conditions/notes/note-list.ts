/*
 * Supplies a generic list with the notes of the condition shown, and hands adding, opening and
 * deleting to the condition module.
 */
import { formatDate, parseDate, scheduledDatesHelper } from '../../../localization';
import { PartList } from '../../core/part-list';
import type { ConditionNote } from '../../model/condition';
import type { ConditionModule } from '../condition-module';

/** List of the patient's notes about the condition shown. */
export class NoteList extends PartList<ConditionNote, ConditionModule> {
  /**
   * A condition without a `notes` value gives an empty list.
   */
  get items(): ConditionNote[] {
    return this.condition().notes ?? [];
  }

  /**
   * The text is empty if parsing the date gives no result.
   */
  dateOf({ dateUpdated }: ConditionNote): string {
    const date = parseDate(dateUpdated);
    return date ? formatDate(date, scheduledDatesHelper.FORMAT5) : '';
  }

  add(): void {
    this.module.addNote();
  }

  open(note: ConditionNote): void {
    this.module.noteService.editNote(note);
  }

  delete(note: ConditionNote): void {
    void this.module.deleteNote(note);
  }
}
