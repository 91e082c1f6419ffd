import { AccountForm } from '../parts/account-form';

interface StepEvents<Next> {
  next: Next;
  back: object;
  /** Asks for another text message with a code. The listener calls `failed` if it couldn't be sent. */
  resendCodeEvent: { failed(error: unknown): void };
}

/** Base of views that are one step of a longer process. The view raises an event with the entered data, and the code
 *  that has opened the view handles it. */
export class StepViewModel<Next extends object = object> extends AccountForm<StepEvents<Next>> {
  override onNavigateBack(): void {
    super.onNavigateBack();
    this.trigger('back', {});
  }
}
