/*
 * Takes an e-mail address, has a code sent to it, and moves on to the view for the new password.
 * `next` works inside `submit`: it either refuses the field or returns a function that navigates.
 * The address reaches the next view model through `visitor`, not as an argument.
 */
import { AccountForm, type Refusals } from '../parts/account-form';
import type { SignInServices } from '../services';
import { VerificationViewModel } from './verification-view-model';
import { verificationView } from './views';

/** Sends the code with which the user can set a new password. */
export class ResetPasswordViewModel extends AccountForm {
  email: string;
  protected override readonly refusals: Refusals = { UserNotFoundException: { field: 'email' } };

  constructor(services: SignInServices) {
    super(services);
    this.email = services.visitor.email;
  }

  next(): Promise<void> {
    return this.submit(async () => {
      const { checks, loginService, navigation, visitor } = this.services;
      this.email = this.email.trim().toLowerCase();
      const problem = checks.emailProblem(this.email);
      if (problem) return this.refuse('email', problem);
      // Has to come before `forgotPassword`, which gets no address as an argument, and before the
      // next view model, whose constructor reads `visitor.email`.
      visitor.updateEmail(this.email);
      await loginService.forgotPassword();
      return () => navigation.navigate({ view: verificationView, viewModel: new VerificationViewModel(this.services) });
    });
  }
}
