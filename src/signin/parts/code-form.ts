import { AccountForm } from './account-form';

const REST = 1500;

/** Base of forms that ask for a code sent by e-mail. */
export abstract class CodeForm<Events extends object = object> extends AccountForm<Events> {
  code = '';
  /** True for a moment after a new code was sent: a confirmation then replaces the button "Send again". */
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
