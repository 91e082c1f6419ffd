import { texts } from '../../localization';
import { validateEmail } from '../../shell/helpers/email';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { SignInServices } from '../services';

/** Event with which a clinic's script can check a password itself. */
interface PasswordCheck {
  passwordText: string;
  validation: {
    /** set to true by a script that checks the password itself, so that the page's own rules don't apply */
    shouldCancel: boolean;
    promise: Promise<{ success: boolean; errorMessage?: string }> | null;
  };
}

const SHORTEST_PASSWORD = 8;

const ownEmailProblem = (text: string): string => (validateEmail(text) ? '' : texts.clientEnterValidEmail);

/** Checks typed texts. The functions named `validate…` also show the error message. */
export class EntryChecks {
  constructor(private readonly services: Pick<SignInServices, 'messages'>) {}

  /** Returns the error message for an e-mail address. If a clinic's script has replaced `validateEmail`, that function
   *  decides. */
  emailProblem(text: string): string {
    if (!Object.hasOwn(this, 'validateEmail')) return ownEmailProblem(text);
    return this.validateEmail(text) ? '' : texts.clientEnterValidEmail;
  }

  /** Returns the error message for a password. Rejects if the check of a clinic's script rejects. */
  async passwordProblem(text: string): Promise<string> {
    if (!Object.hasOwn(this, 'validatePassword')) return this.#ownPasswordProblem(text);
    return (await this.validatePassword(text)) ? '' : texts.clientPasswordInvalid;
  }

  validateEmail(text: string): boolean {
    return this.#say(ownEmailProblem(text));
  }

  async validatePassword(text: string): Promise<boolean> {
    try {
      return this.#say(await this.#ownPasswordProblem(text));
    } catch (error) {
      this.services.messages.showError(error);
      return false;
    }
  }

  async #ownPasswordProblem(text: string): Promise<string> {
    const check: PasswordCheck = { passwordText: text, validation: { shouldCancel: false, promise: null } };
    WhiteLabelEventEmitter.Get().trigger('passwordCheck', check);
    const { promise, shouldCancel } = check.validation;
    const answer = await promise;
    if (answer && !answer.success) return answer.errorMessage || texts.clientPasswordInvalid;
    if (shouldCancel) return '';
    if (text.length < SHORTEST_PASSWORD) return texts.clientTooShortPassword;
    return /\s/.test(text) ? texts.clientPasswordInvalid : '';
  }

  #say(problem: string): boolean {
    if (problem) this.services.messages.showMessage(problem);
    return !problem;
  }
}
