import type { SignInServices } from '../services';
import { SignInForm } from './sign-in-form';

/** Asks for the password after the visitor has entered the e-mail address of an existing account. */
export class EmailFoundViewModel extends SignInForm {
  readonly email: string;
  password = '';

  constructor(services: SignInServices) {
    super(services);
    this.email = services.visitor.email;
  }

  next(): Promise<void> {
    return this.loginWithPassword(this.email, this.password);
  }

  navigateToReset(): void {
    this.openPasswordReset(this.email);
  }
}
