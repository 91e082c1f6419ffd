import { BACK, FormViewModel } from '../../toolkit';
import type { Services } from '../services';

/** A form with a screen of its own. What fails is told in a message, and all that was entered stays. */
export abstract class ScreenForm<Events extends object = object> extends FormViewModel<Events> {
  constructor(protected readonly services: Services) {
    super();
  }

  cancel(): void {
    this.services.navigation.navigate(BACK);
  }

  protected fail(error: unknown): void {
    void this.services.dialogs.showMessage(error);
  }
}
