import { AccountForm } from './account-form';

const REST = 1500;

/** Asks for a code that was sent by e-mail. */
export abstract class CodeForm<Events extends object = object> extends AccountForm<Events> {
  code = '';
  /** For a moment the user reads that it was sent. */
  hideResend = false;
  #isSending = false;

  abstract sendCode(): Promise<unknown>;

  async sendAgain(): Promise<void> {
    if (this.#isSending || this.hideResend) return;
    this.#isSending = true;
    this.problem = undefined;
    try {
      await this.sendCode();
      this.hideResend = true;
      this.track(() => {
        const timer = setTimeout(() => {
          this.hideResend = false;
        }, REST);
        return () => clearTimeout(timer);
      });
    } catch (error) {
      this.services.messages.showError(error);
    } finally {
      this.#isSending = false;
    }
  }
}
