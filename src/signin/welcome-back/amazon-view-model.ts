import type { SignInServices } from '../services';
import { WelcomeBackViewModel } from './welcome-back-view-model';

/** An account with e-mail and password. */
export class AmazonSignOutViewModel extends WelcomeBackViewModel {
  readonly email: string;
  password = '';

  constructor(services: SignInServices) {
    super(services);
    this.email = services.visitor.email;
  }

  next(): Promise<void> {
    return this.loginWithPassword(this.email, this.password);
  }

  resetPassword(): void {
    this.openPasswordReset(this.email);
  }
}
