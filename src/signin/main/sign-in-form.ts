import { texts } from '../../localization';
import { AccountForm, type Refusals } from '../parts/account-form';
import { ResetPasswordViewModel } from '../reset-password/reset-password-view-model';
import { resetPasswordView } from '../reset-password/views';
import type { SignInData, SocialProviderName } from '../user-data';

/** Base class of forms in which the user can sign in with a password or with another provider. */
export abstract class SignInForm<Events extends object = object> extends AccountForm<Events> {
  protected override readonly refusals: Refusals = {
    NotAuthorizedException: { field: 'password' },
    UserNotFoundException: { field: 'password' },
  };

  loginGoogle(): Promise<void> {
    return this.#loginWith('loginGoogle');
  }

  loginFacebook(): Promise<void> {
    return this.#loginWith('loginFacebook');
  }

  loginApple(): Promise<void> {
    return this.#loginWith('loginApple');
  }

  /** Opens the sign-in for somebody who already has an account. */
  navigateToLoginMain(): void {
    this.abandon();
    this.services.navigation.navigateToLoginMain();
  }

  prepareProvider(provider: SocialProviderName, place: HTMLElement): Promise<boolean> {
    return this.services.loginService.prepareProvider(provider, place);
  }

  /** Starts to load the scripts that signing in with a password needs (prefetch). The user is still typing at that
   *  time, so signing in takes less time afterwards. */
  prepare(): void {
    this.services.identity.prepare();
  }

  protected async loginWithPassword(email: string, password: string): Promise<void> {
    const { loginService, visitor } = this.services;
    if (!password) return this.refuse('password', texts.clientEnterYourPassword);
    await this.submit(async () => {
      visitor.updateEmail(email);
      visitor.updatePassword(password);
      const goOn = (userData: SignInData) => loginService.navigateToMain(userData);
      const userData = await loginService.loginWithCredentials(goOn);
      return userData && (() => goOn(userData));
    });
  }

  protected openPasswordReset(email: string): void {
    this.abandon();
    this.services.visitor.updateEmail(email);
    const viewModel = new ResetPasswordViewModel(this.services);
    this.services.navigation.navigate({ view: resetPasswordView, viewModel });
  }

  async #loginWith(provider: 'loginGoogle' | 'loginFacebook' | 'loginApple'): Promise<void> {
    await this.services.loginService[provider]().catch((error) => this.services.messages.showError(error));
  }
}
