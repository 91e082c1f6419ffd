import type { SignInServices } from '../services';
import type { ExistingAccount } from '../sign-in-error';
import { SignInForm } from './sign-in-form';

/** Offers the right way to sign in, if the account of an address uses another one than was tried. */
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
