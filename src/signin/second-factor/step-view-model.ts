import { AccountForm } from '../parts/account-form';

interface StepEvents<Next> {
  next: Next;
  back: object;
  /** only for codes that are sent; whoever sends one says when it didn't go out */
  resendCodeEvent: { failed(error: unknown): void };
}

/** One view on a way that somebody else knows: it says what was entered, and whoever made it does the work in `submit`. */
export class StepViewModel<Next extends object = object> extends AccountForm<StepEvents<Next>> {
  override onNavigateBack(): void {
    super.onNavigateBack();
    this.trigger('back', {});
  }
}
