import type { ProviderToken } from '../../platform/identity/key-record-service';
import type { ProviderName, SignInData, SocialProviderName } from '../user-data';

/** Every way to sign in. What a view starts itself fails to that view, which shows it with `messages.showError`; the
 *  ways through providers and partners show their failures themselves. */
export interface LoginService {
  /** With the visitor's e-mail and password, and the code of a second factor where there is one. */
  loginWithCredentials(): Promise<SignInData>;
  /** Sends a code for `resetPassword` by e-mail. */
  forgotPassword(): Promise<unknown>;
  /** Sets the visitor's new password with the code, and signs in. */
  resetPassword(): Promise<SignInData>;

  /** Rejects only when the provider itself failed; what follows shows its own failures. */
  loginGoogle(): Promise<void>;
  loginFacebook(): Promise<void>;
  loginApple(): Promise<void>;
  loginWithSocialProvider(provider: SocialProviderName, token: ProviderToken, extra?: object): Promise<void>;

  getSAMLUserData(request: { auth_token: string }): Promise<SignInData | undefined>;
  loginSAML(vemoData: SignInData | undefined): Promise<void>;
  tryLoginWithOrdavio(value: string): Promise<{ ordavioLinkData: object } | undefined>;
  loginAnonymously(): Promise<void>;

  /** Where somebody who has just signed in goes: profile form, a doctor's form or the home page. */
  navigateToMain(userData: SignInData, extra?: object): void;
}

export type { ProviderName };
