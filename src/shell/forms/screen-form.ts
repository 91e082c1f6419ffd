import { BACK, FormViewModel } from '../../toolkit';
import type { Services } from '../services';
import type { RecordForm } from './record-form';

/** What each of these forms needs, and what one uses besides. */
export type FormServices<Used extends keyof Services = never> = Pick<
  Services,
  'dialogs' | 'loadingTool' | 'navigation' | 'viewService' | Used
>;

/** A form with a screen of its own. What fails is told in a message, and all that was entered stays. */
export abstract class ScreenForm<
  Used extends keyof Services = never,
  Events extends object = object,
> extends FormViewModel<Events> {
  unanswered?: RecordForm<object>['unanswered'];

  constructor(protected readonly services: FormServices<Used>) {
    super();
  }

  /** Who has put an entry back after a save without an answer isn't done: the record may say what was sent. */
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
