/*
 * Checks the strength of the password first and its repetition second, and stores it with the
 * visitor before `done` is triggered.
 */
import { texts } from '../../localization';
import { AccountForm, type Done } from '../parts/account-form';
import type { SignInServices } from '../services';
import type { SignInData } from '../user-data';

/** Asks for the password of a new account. */
export class PasswordViewModel extends AccountForm<{ done: Done }> {
  readonly email: string;
  password = '';
  repeatPassword = '';
  #shouldGoToMain = true;

  constructor(
    services: SignInServices,
    /** explanation why a password is needed */
    readonly notice = '',
  ) {
    super(services);
    this.email = services.visitor.email;
  }

  setShouldGoToMain(flag: boolean): void {
    this.#shouldGoToMain = flag;
  }

  next(): Promise<void> {
    return this.submit(async () => {
      const { checks, loginService, visitor } = this.services;
      const weakness = await checks.passwordProblem(this.password);
      if (weakness) return this.refuse('password', weakness);
      if (this.password !== this.repeatPassword) return this.refuse('repeatPassword', texts.clientPasswordsDoNotMatch);
      visitor.updatePassword(this.password);
      const done: Done = {};
      // A listener can put a promise into `done.until` during this call. The next line waits for
      // it, and if it rejects, the new user isn't sent to the main page.
      this.trigger('done', done);
      await done.until;
      const newUser: Partial<SignInData> = { isNewUser: true };
      // With the flag off, the result is `false` instead of a function, so this step names no move
      // to the main page.
      return this.#shouldGoToMain && (() => loginService.navigateToMain(newUser as SignInData));
    });
  }
}
