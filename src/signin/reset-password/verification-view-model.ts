/*
 * Checks the code and the new password, has the password reset, and takes the user on to the main
 * application. `next` stops at the first problem and refuses that one field. Code and password go
 * into `visitor` before `resetPassword` is called, because that call receives only the function
 * for going on.
 */
import { texts } from '../../localization';
import type { Refusals } from '../parts/account-form';
import { CodeForm } from '../parts/code-form';
import type { SignInServices } from '../services';
import type { SignInData } from '../user-data';

const CODE_LENGTH = 6;

/** Sets a new password with the code from the e-mail, and signs in. */
export class VerificationViewModel extends CodeForm {
  readonly email: string;
  newPassword = '';
  repeatPassword = '';
  /**
   * The texts are functions, so they are looked up when a refusal needs them and not when the view
   * model is created.
   */
  protected override readonly refusals: Refusals = {
    CodeMismatchException: { field: 'code', text: () => texts.clientIncorrectVerificationCode },
    ExpiredCodeException: { field: 'code', text: () => texts.resetCodeExpired },
    InvalidPasswordException: { field: 'newPassword' },
  };

  constructor(services: SignInServices) {
    super(services);
    this.email = services.visitor.email;
  }

  next(): Promise<void> {
    return this.submit(async () => {
      const { checks, loginService, visitor } = this.services;
      const code = this.code.trim();
      // After trimming, " 12345 " has 5 characters and is refused here. Longer codes are left to
      // the service.
      if (code.length < CODE_LENGTH) return this.refuse('code', texts.clientEmptyVerificationCode);
      const weakness = await checks.passwordProblem(this.newPassword);
      if (weakness) return this.refuse('newPassword', weakness);
      if (this.newPassword !== this.repeatPassword)
        return this.refuse('repeatPassword', texts.clientPasswordsDoNotMatch);
      visitor.updateCode(code);
      visitor.updatePassword(this.newPassword);
      const goOn = (userData: SignInData) => loginService.navigateToMain(userData);
      const userData = await loginService.resetPassword(goOn);
      // Without user data there is nothing to go on with, so no function is returned.
      return userData && (() => goOn(userData));
    });
  }

  sendCode(): Promise<unknown> {
    return this.services.loginService.forgotPassword();
  }
}
