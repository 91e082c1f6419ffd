import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { BACK, FormViewModel } from '../../../toolkit';

type Needs = Pick<Services, 'dialogs' | 'loadingTool' | 'navigation' | 'user' | 'viewService'>;

export interface NoteOptions {
  /** of a note that exists */
  text?: string;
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
    const { isReadOnly = false, text = '' } = options;
    this.text = text;
    this.originalText = text;
    this.readonly = isReadOnly || !services.user.canWrite;
    this.title = isReadOnly ? texts.note : text ? texts.editNote : texts.newNote;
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

  protected fail(error: unknown): void {
    void this.services.dialogs.showMessage(error);
  }
}
