import { texts } from '../../localization';
import { validateEmail } from '../../shell/helpers/email';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { SignInServices } from '../services';

/** A script of an edition may check passwords itself. */
interface PasswordCheck {
  passwordText: string;
  validation: {
    /** The script has decided: our own rules don't count. */
    shouldCancel: boolean;
    promise: Promise<{ success: boolean; errorMessage?: string }> | null;
  };
}

const SHORTEST_PASSWORD = 8;

const ownEmailProblem = (text: string): string => (validateEmail(text) ? '' : texts.clientEnterValidEmail);

/** Checks of what is typed: each as its problem, empty when there is none, and as a question that says itself what is
 *  wrong. */
export class EntryChecks {
  constructor(private readonly services: Pick<SignInServices, 'messages'>) {}

  /** A script may have put its own check in place, which says itself what is wrong. */
  emailProblem(text: string): string {
    if (!Object.hasOwn(this, 'validateEmail')) return ownEmailProblem(text);
    return this.validateEmail(text) ? '' : texts.clientEnterValidEmail;
  }

  /** Fails when an edition's check does. */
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
