import { FormViewModel, type Refusals } from '../parts/form-view-model';
import type { SignInServices } from '../services';
import { VerificationViewModel } from './verification-view-model';
import { verificationView } from './views';

/** Sends the code that a new password is set with. */
export class ResetPasswordViewModel extends FormViewModel {
  email: string;
  protected override readonly refusals: Refusals = { UserNotFoundException: { field: 'email' } };

  constructor(services: SignInServices) {
    super(services);
    this.email = services.visitor.email;
  }

  async next(): Promise<void> {
    const { checks, loginService, navigation, visitor } = this.services;
    if (this.loading) return;
    const email = this.email.trim().toLowerCase();
    this.email = email;
    if (!checks.validateEmail(email)) return this.refuseWithMessage('email');
    await this.submit(async () => {
      visitor.updateEmail(email);
      await loginService.forgotPassword();
      return () => navigation.navigate({ view: verificationView, viewModel: new VerificationViewModel(this.services) });
    });
  }
}
