import { AccountForm } from '../parts/account-form';

interface StepEvents<Next> {
  next: Next;
  back: object;
  /** Requests another text message with a code. The listener calls `failed` if the message couldn't be sent. */
  resendCodeEvent: { failed(error: unknown): void };
}

/** Base class of views that are one step of a longer process. The code that opens a view handles its events. */
export class StepViewModel<Next extends object = object> extends AccountForm<StepEvents<Next>> {
  override onNavigateBack(): void {
    super.onNavigateBack();
    this.trigger('back', {});
  }
}
