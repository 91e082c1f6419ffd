import { getLanguageText, texts } from '../../../localization';
import { SignInForm } from '../../main/sign-in-form';
import type { SignInServices } from '../../services';
import { LoginViews } from '../../views/login-views';
import type { MfaSetupRequest } from '../setup-request';

/** Asks for the password again before a second factor is changed. */
export class MfaLoginViewModel extends SignInForm<{ next: { email: string; password: string } }> {
  password = '';
  readonly email: string;
  readonly name: string;
  readonly initials: string;

  constructor(
    services: SignInServices,
    private readonly request: MfaSetupRequest,
  ) {
    super(services);
    const { visitor } = services;
    this.email = visitor.email;
    this.name = getLanguageText(visitor.name);
    this.initials = visitor.getInitials();
  }

  get heading(): string {
    const { mfaMethod, shouldRevokeDevices } = this.request;
    if (shouldRevokeDevices) return texts.signInRevokeDevices;
    return mfaMethod?.isChecked ? texts.signInSetup2Fa : texts.signInTurnOff2Fa;
  }

  next(): void {
    const { email, password } = this;
    if (password) this.trigger('next', { email, password });
    else this.refuse('password', texts.clientEnterYourPassword);
  }

  resetPassword(): void {
    this.openPasswordReset(this.email);
  }

  cancel(): void {
    this.abandon();
    // The user came from the settings, but can't go back there: they were signed out when this page was opened. So this
    // opens the sign-in form.
    void this.services.navigation.open(LoginViews.amazon);
  }
}
