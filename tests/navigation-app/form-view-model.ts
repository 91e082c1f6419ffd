import { ViewModel } from '../../src/toolkit';

/** A changed text is left only when the user says so. */
export class FormViewModel extends ViewModel {
  text = '';
  /** What to do when the text is discarded; while it is set, the question is open. */
  leave?: () => void;

  discard(): void {
    const { leave } = this;
    this.text = '';
    this.leave = undefined;
    leave?.();
  }

  stay(): void {
    this.leave = undefined;
  }

  holdLeaving(leave: () => void): boolean {
    if (this.text) this.leave = leave;
    return Boolean(this.text);
  }
}
