import { WelcomeBackViewModel } from './welcome-back-view-model';

/** Greets a user who has signed out and comes back, and asks for the password. In this code, "amazon" stands for
 *  accounts with e-mail and password. */
export class AmazonSignOutViewModel extends WelcomeBackViewModel {
  password = '';

  next(): Promise<void> {
    return this.loginWithPassword(this.email, this.password);
  }

  resetPassword(): void {
    this.openPasswordReset(this.email);
  }
}
