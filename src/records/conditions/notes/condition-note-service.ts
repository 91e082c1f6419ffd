import type { Services } from '../../../shell/services';
import { ownedKeys } from '../../../shell/storage/keys';
import type { ConditionNote } from '../../model/condition';
import type { ConditionModule } from '../condition-module';
import { ConditionNoteViews } from '../views';
import { ConditionNoteViewModel, type NoteOptions } from './condition-note-view-model';

/** Opens the view in which a note is written, read or changed. */
export class ConditionNoteService {
  constructor(
    private readonly services: Services,
    private readonly module: ConditionModule,
  ) {}

  addNote(): void {
    const { currentEntity: condition } = this.module;
    if (!condition) return;
    const note = { type: 1, dateCreated: this.services.serviceClock.now().toISOString() } as const;
    this.#show(condition, { save: (text) => this.module.createNote(condition, { text, ...note }, note) });
  }

  editNote(note: ConditionNote): void {
    const { currentEntity: condition } = this.module;
    if (!condition) return;
    this.#show(note, {
      text: note.text,
      read: async () => (await this.services.conditionRecords.notes.read(condition._id, note._id)).text,
      isReadOnly: !condition.isActive || this.services.user.isShare,
      save: (text) => this.module.editNote(condition, note, { text }),
    });
  }

  /** Opens the view of a note. `_id`: id of the note, or for a new note the id of its condition. The draft of the text
   *  is stored under this id. */
  #show({ _id }: { _id: string }, options: NoteOptions): void {
    const draft = this.services.storageService.own(ownedKeys.noteDraft, _id);
    this.services.viewService.navigateToView(
      ConditionNoteViews.conditionNote,
      new ConditionNoteViewModel(this.services, { ...options, draft }),
    );
  }
}
