import { config } from '../../../config';
import { formatDate, parseDate, scheduledDatesHelper } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { Condition, ConditionNote } from '../../model/condition';
import type { ConditionModule } from '../condition-module';

/** What the patient has written about the condition shown. */
export class NoteList extends ViewModel {
  constructor(
    private readonly services: Pick<Services, 'moduleService' | 'user'>,
    private readonly module: ConditionModule,
    private readonly condition: () => Condition,
  ) {
    super();
  }

  get items(): ConditionNote[] {
    return this.condition().notes ?? [];
  }

  get isParentActive(): boolean {
    return this.condition().isActive;
  }

  get canWrite(): boolean {
    return this.isParentActive && this.services.user.canWrite;
  }

  get canDelete(): boolean {
    return this.canWrite && !config.featuresConfig.disableDeleteData;
  }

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

  /** A long press on a row opens its menu. */
  hold(note: ConditionNote): void {
    this.module.currentEntityOptions = { dataItem: note };
    this.services.moduleService.prepareActionSheet(this.module.childEntityName);
  }

  editHeld(): void {
    this.module.editListChildEntity();
  }

  deleteHeld(): void {
    this.module.deleteListChildEntity();
  }
}
