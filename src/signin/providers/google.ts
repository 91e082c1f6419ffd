import { texts } from '../../localization';
import { ObservableObject } from '../../toolkit';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import { isOnHomeScreen } from './home-screen';
import type { ProviderAnswer, SignInProvider } from './provider';
import { WebLibrary } from './web-library';

interface GoogleAccounts {
  initialize(options: { client_id: string; callback: (response: GoogleResponse) => void }): void;
  renderButton(place: HTMLElement, options: object): void;
  /** Opens Google's dialog for signing in. Browsers may suppress the dialog if the user has closed it before. */
  prompt(): void;
}

interface GoogleResponse {
  /** the person's ID token */
  credential: string;
}

interface GooglePage {
  google?: { accounts?: { id: GoogleAccounts } };
  /** Receives the result of a sign-in with Google. Clinics' scripts may use this function, so don't rename it. */
  handleGoogleLogin?: (response: GoogleResponse) => void;
}

const page = globalThis as GooglePage;

class GoogleEvents extends ObservableObject<{ googleLoginSuccessEvent: object }> {}

/** Sign-in with Google. In a browser, Google accepts presses only on its own button, and calls back once somebody has
 *  signed in. */
export class GoogleSignInProvider implements SignInProvider {
  readonly name = 'google';
  readonly events = new GoogleEvents();
  /** latest token from Google's script */
  webLoginToken = '';
  readonly #library = new WebLibrary({
    address: () => pageValues.googleConfig.library ?? 'https://accounts.google.com/gsi/client',
    find: () => page.google?.accounts?.id,
    setUp: (accounts) =>
      accounts.initialize({
        client_id: pageValues.googleConfig.clientId,
        callback: (response) => page.handleGoogleLogin?.(response),
      }),
  });

  constructor(
    private readonly services: Pick<SignInServices, 'languageService' | 'loginService' | 'messages' | 'nativeShell'>,
  ) {
    page.handleGoogleLogin = ({ credential }) => this.webLoginStarted(credential);
  }

  init(): void {
    const { services } = this;
    this.events.bind('googleLoginSuccessEvent', () => {
      services.loginService.loginGoogle().catch((error) => services.messages.showError(error));
    });
  }

  webLoginStarted(token: string): void {
    this.webLoginToken = token;
    this.events.trigger('googleLoginSuccessEvent', {});
  }

  async prepare(place: HTMLElement): Promise<boolean> {
    const { languageService, nativeShell } = this.services;
    if (nativeShell.isPresent || isOnHomeScreen() || !pageValues.googleConfig.clientId) return false;
    const accounts = await this.#library.load();
    // 400 pixels is the largest width that Google offers.
    const look = { type: 'standard', size: 'large', text: 'continue_with', width: 400 };
    accounts.renderButton(place, { ...look, locale: languageService.userLanguage });
    return true;
  }

  async signIn(): Promise<ProviderAnswer> {
    if (this.services.nativeShell.isPresent) return { token: await this.#askPhone() };
    if (isOnHomeScreen()) throw new SignInError('vemora_login_error', texts.clientHomeAppNotSupported);
    if (!this.webLoginToken) await this.#askBrowser();
    return { token: this.webLoginToken };
  }

  /** Opens the provider's dialog. Always rejects, which ends this attempt to sign in. Once the user has chosen an
   *  account, `handleGoogleLogin` stores the token and starts the sign-in again. */
  async #askBrowser(): Promise<never> {
    if (!pageValues.googleConfig.clientId) throw new SignInError('google_down');
    const accounts = await this.#library.load().catch(() => {
      throw new SignInError('google_down');
    });
    accounts.prompt();
    throw new SignInError('google_login_cancelled');
  }

  async #askPhone(): Promise<string> {
    const { device, signIn } = this.services.nativeShell;
    const options = { webClientId: pageValues.googleConfig.clientId, offline: device.system !== 'android' };
    const login = async () => {
      try {
        return (await signIn.google.login(options)).idToken;
      } catch (error) {
        throw isCancel(error) ? new SignInError('google_login_cancelled') : error;
      }
    };
    // Signs out first. Otherwise Google would use the last account without asking. Signing out fails if nobody was
    // signed in, and this error can be ignored.
    await signIn.google.logout().catch(() => undefined);
    try {
      return await login();
    } catch (error) {
      if (!isPassing(error)) throw error;
      await new Promise((resolve) => setTimeout(resolve, 100));
      return login();
    }
  }
}

const isCancel = (error: unknown) => ['12501', 'The user canceled the sign-in flow.'].includes(String(error));

/** Returns whether a second attempt may succeed: 7 is a network error, and 8 an internal error of Google's service. */
const isPassing = (error: unknown) => ['7', '8'].includes(String(error));
