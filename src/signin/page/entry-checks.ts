import { texts } from '../../localization';
import { WhiteLabelEventEmitter } from '../../shell/events/white-label-events';
import { validateEmail } from '../../shell/helpers/email';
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

/** Checks of what is typed. Each says itself what is wrong. */
export class EntryChecks {
  constructor(private readonly services: Pick<SignInServices, 'messages'>) {}

  validateEmail(text: string): boolean {
    return validateEmail(text) || this.#refuse(texts.clientEnterValidEmail);
  }

  async validatePassword(text: string): Promise<boolean> {
    const check: PasswordCheck = { passwordText: text, validation: { shouldCancel: false, promise: null } };
    WhiteLabelEventEmitter.Get().trigger('passwordCheck', check);
    const { promise, shouldCancel } = check.validation;
    try {
      const answer = await promise;
      if (answer && !answer.success) return this.#refuse(answer.errorMessage);
    } catch (error) {
      this.services.messages.showError(error);
      return false;
    }
    if (shouldCancel) return true;
    if (text.length < SHORTEST_PASSWORD) return this.#refuse(texts.clientTooShortPassword);
    return !/\s/.test(text) || this.#refuse(texts.clientPasswordInvalid);
  }

  #refuse(reason = texts.clientPasswordInvalid): false {
    this.services.messages.showMessage(reason);
    return false;
  }
}
