import { ViewModel } from '../../src/toolkit';

/** Form that asks before a changed text is discarded. */
export class FormViewModel extends ViewModel {
  text = '';
  /** Continues to leave the form after the text was discarded. While it is set, the question is open. */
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
