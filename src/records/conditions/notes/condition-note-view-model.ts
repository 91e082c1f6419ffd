import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import type { StoredValue } from '../../../shell/storage/stored-value';
import { BACK, FormViewModel } from '../../../toolkit';

type Needs = Pick<Services, 'dialogs' | 'loadingTool' | 'navigation' | 'user' | 'viewService'>;

export interface NoteOptions {
  /** of a note that exists */
  text?: string;
  /** what an earlier page had here when it went away */
  draft?: StoredValue<string>;
  /** It belongs to a past condition. */
  isReadOnly?: boolean;
  /** Rejects when it couldn't be stored. */
  save(text: string): Promise<unknown>;
}

/** A note about a condition, in the patient's own words. */
export class ConditionNoteViewModel extends FormViewModel {
  text: string;
  readonly originalText: string;
  readonly readonly: boolean;
  readonly title: string;

  constructor(
    private readonly services: Needs,
    private readonly options: NoteOptions,
  ) {
    super();
    const { draft, isReadOnly = false, text = '' } = options;
    this.readonly = isReadOnly || !services.user.canWrite;
    this.text = (!this.readonly && draft?.read()) || text;
    this.originalText = text;
    this.title = isReadOnly ? texts.note : text ? texts.editNote : texts.newNote;
    if (draft) this.track(() => this.#keepFor(draft));
  }

  /** One that was emptied has lost nothing: it is still stored. */
  override hasUnsavedChanges(): boolean {
    return Boolean(this.text.trim()) && this.originalText !== this.text;
  }

  get leavingQuestion() {
    return { message: texts.cancelNote_confirmMessage, confirmButtons: texts.cancelNote_confirmButtons };
  }

  onCancel(): void {
    this.services.navigation.navigate(BACK);
  }

  async onSaveNote(): Promise<void> {
    const { dialogs, loadingTool, viewService } = this.services;
    const text = this.text.trim();
    if (!text) {
      void dialogs.showMessage(texts.provideNoteText);
      return;
    }
    await this.submit(async () => {
      await this.options.save(text);
      loadingTool.tellSaved();
      return () => viewService.leave(this);
    });
  }

  /** The session may end while somebody writes: the way to the sign-in page takes the screen along. */
  #keepFor(draft: StoredValue<string>): () => void {
    const keep = () => this.hasUnsavedChanges() && draft.write(this.text);
    addEventListener('pagehide', keep);
    return () => {
      removeEventListener('pagehide', keep);
      draft.remove();
    };
  }

  protected fail(error: unknown): void {
    void this.services.dialogs.showMessage(error);
  }
}
