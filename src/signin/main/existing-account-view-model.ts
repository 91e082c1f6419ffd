import type { SignInServices } from '../services';
import type { ExistingAccount } from '../sign-in-error';
import { SignInForm } from './sign-in-form';

/** Shows how to sign in to an existing account. Opened when the user has tried another way to sign in, such as an
 *  e-mail address for an account with Google. */
export class ExistingAccountViewModel extends SignInForm {
  readonly email: string;
  readonly amazonProvider: boolean;
  readonly googleProvider: boolean;
  readonly facebookProvider: boolean;
  readonly appleProvider: boolean;
  password = '';

  constructor(services: SignInServices, { email, provider }: ExistingAccount) {
    super(services);
    this.email = email;
    this.amazonProvider = provider === 'amazon';
    this.googleProvider = provider === 'google';
    this.facebookProvider = provider === 'facebook';
    this.appleProvider = provider === 'apple';
  }

  next(): Promise<void> {
    return this.loginWithPassword(this.email, this.password);
  }

  resetPassword(): void {
    this.openPasswordReset(this.email);
  }
}
