import type { Services } from '../../../shell/services';
import type { ConditionNote } from '../../model/condition';
import type { ConditionModule } from '../condition-module';
import { ConditionNoteViews } from '../views';
import { ConditionNoteViewModel, type NoteOptions } from './condition-note-view-model';

/** Opens the screen in which a note is written, read and changed. */
export class ConditionNoteService {
  constructor(
    private readonly services: Services,
    private readonly module: ConditionModule,
  ) {}

  addNote(): void {
    const { currentEntity: condition } = this.module;
    if (!condition) return;
    const dateCreated = this.services.serviceClock.now().toISOString();
    this.#show({ save: (text) => this.module.createNote(condition, { text, type: 1, dateCreated }) });
  }

  editNote(note: ConditionNote): void {
    const { currentEntity: condition } = this.module;
    if (!condition) return;
    this.#show({
      text: note.text,
      isReadOnly: !condition.isActive || this.services.user.isShare,
      save: (text) => this.module.editNote(condition, note, { text }),
    });
  }

  #show(options: NoteOptions): void {
    this.services.viewService.navigateToView(
      ConditionNoteViews.conditionNote,
      new ConditionNoteViewModel(this.services, options),
    );
  }
}
