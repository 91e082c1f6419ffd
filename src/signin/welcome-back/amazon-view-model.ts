import { WelcomeBackViewModel } from './welcome-back-view-model';

/** Greets a user who signs in with e-mail and password. */
export class AmazonSignOutViewModel extends WelcomeBackViewModel {
  password = '';

  next(): Promise<void> {
    return this.loginWithPassword(this.email, this.password);
  }

  resetPassword(): void {
    this.openPasswordReset(this.email);
  }
}
