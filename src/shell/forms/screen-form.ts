import { BACK, FormViewModel } from '../../toolkit';
import type { Services } from '../services';
import type { RecordForm } from './record-form';

/** Services that every `ScreenForm` needs, together with those that only one form uses (`Used`). */
export type FormServices<Used extends keyof Services = never> = Pick<
  Services,
  'dialogs' | 'loadingTool' | 'navigation' | 'viewService' | Used
>;

/** Form with a screen of its own. Errors are shown in a message, and the entries stay. */
export abstract class ScreenForm<
  Used extends keyof Services = never,
  Events extends object = object,
> extends FormViewModel<Events> {
  unanswered?: RecordForm<object>['unanswered'];

  constructor(protected readonly services: FormServices<Used>) {
    super();
  }

  /** Also returns true if the reply to a save was lost, because the stored record may then differ from the form. */
  override hasUnsavedChanges(): boolean {
    return Boolean(this.unanswered) || super.hasUnsavedChanges();
  }

  cancel(): void {
    this.services.navigation.navigate(BACK);
  }

  protected fail(error: unknown): void {
    void this.services.dialogs.showMessage(error);
  }
}
