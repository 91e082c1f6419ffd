import { texts } from '../../../localization';
import { hasOwnChanges, type RecordForm, saveAndLeave } from '../../../shell/forms/record-form';
import { type FormServices, ScreenForm } from '../../../shell/forms/screen-form';
import type { StoredValue } from '../../../shell/storage/stored-value';

interface Entries {
  text: string;
}

export interface NoteDraft extends Entries {
  /** stored text of the note before the patient changed it */
  opened: string;
}

export interface NoteOptions {
  /** text of an existing note */
  text?: string;
  /** reads the text of an existing note from the service */
  read?(): Promise<string>;
  /** storage for unsaved text, in case the browser leaves the page while the patient is writing */
  draft?: StoredValue<NoteDraft>;
  /** true if the note belongs to a past condition, or to a shared record */
  isReadOnly?: boolean;
  /** Saves the text. Rejects if that fails. */
  save(text: string): Promise<unknown>;
}

/** Form in which the patient writes a note about a condition. */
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

  /** Returns whether text would be lost if the form closed. An emptied field doesn't count, because an empty note can't
   *  be saved. */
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

  /** Stores unsaved text as a draft when the browser leaves this page. Otherwise the text would be lost when the
   *  session ends, because the browser then opens the sign-in page. The returned function stops this and deletes the
   *  draft. */
  #keepFor(draft: StoredValue<NoteDraft>): () => void {
    const keep = () => this.hasUnsavedChanges() && draft.write({ opened: this.opened.text, text: this.text });
    addEventListener('pagehide', keep);
    return () => {
      removeEventListener('pagehide', keep);
      draft.remove();
    };
  }
}
