import { texts } from '../../../localization';
import { hasOwnChanges, type RecordForm, saveAndLeave } from '../../../shell/forms/record-form';
import { type FormServices, ScreenForm } from '../../../shell/forms/screen-form';
import type { StoredValue } from '../../../shell/storage/stored-value';

interface Entries {
  text: string;
}

export interface NoteDraft extends Entries {
  /** the note's text when its writing began: another device may have changed it since */
  opened: string;
}

export interface NoteOptions {
  /** of a note that exists */
  text?: string;
  /** the same, as the service has it now */
  read?(): Promise<string>;
  /** what an earlier page had here when it went away */
  draft?: StoredValue<NoteDraft>;
  /** It belongs to a past condition. */
  isReadOnly?: boolean;
  /** Rejects when it couldn't be stored. */
  save(text: string): Promise<unknown>;
}

/** A note about a condition, in the patient's own words. */
export class ConditionNoteViewModel extends ScreenForm<'user'> implements RecordForm<Entries, string> {
  text: string;
  readonly originalText: string;
  readonly readonly: boolean;
  readonly title: string;
  opened: Entries;

  constructor(
    services: FormServices<'user'>,
    private readonly options: NoteOptions,
  ) {
    super(services);
    const { draft, isReadOnly = false, text = '' } = options;
    this.readonly = isReadOnly || !services.user.canWrite;
    const kept = this.readonly ? undefined : draft?.read();
    this.text = kept?.text || text;
    this.originalText = kept?.text ? kept.opened : text;
    this.opened = this.entriesOf(this.originalText);
    this.title = isReadOnly ? texts.note : text ? texts.editNote : texts.newNote;
    if (draft) this.track(() => this.#keepFor(draft));
  }

  /** One that was emptied has lost nothing: it is still stored. */
  override hasUnsavedChanges(): boolean {
    return Boolean(this.entered.text) && hasOwnChanges(this);
  }

  entriesOf(text: string): Entries {
    return { text: text.trim() };
  }

  get entered(): Entries {
    return this.entriesOf(this.text);
  }

  async readStored(): Promise<string> {
    return (await this.options.read?.()) ?? '';
  }

  saveChanges(): Promise<unknown> {
    return this.options.save(this.entered.text);
  }

  get leavingQuestion() {
    return { message: texts.cancelNote_confirmMessage, confirmButtons: texts.cancelNote_confirmButtons };
  }

  onCancel(): void {
    this.cancel();
  }

  async onSaveNote(): Promise<void> {
    if (this.entered.text) await this.submit(() => saveAndLeave(this, this.services));
    else void this.services.dialogs.showMessage(texts.provideNoteText);
  }

  /** The session may end while somebody writes: the way to the sign-in page takes the screen along. */
  #keepFor(draft: StoredValue<NoteDraft>): () => void {
    const keep = () => this.hasUnsavedChanges() && draft.write({ opened: this.opened.text, text: this.text });
    addEventListener('pagehide', keep);
    return () => {
      removeEventListener('pagehide', keep);
      draft.remove();
    };
  }
}
