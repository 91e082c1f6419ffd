/*
 * Signs a user in with Facebook, through the phone application's plugin if the native shell is
 * present and through Facebook's script otherwise. In a browser, `init` has to run before the
 * script does, because it installs the callback that configures the SDK and resolves `#isReady`.
 * `prepare` then loads the script ahead of the press, and `signIn` shares that loading through
 * `#library`. Both ways end in an object with an `accessToken`, which becomes the answer's token.
 */
import { texts } from '../../localization';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { ProviderAnswer, SignInProvider } from './provider';
import { quote } from './quote';
import { WebLibrary } from './web-library';

interface FacebookSdk {
  init(options: object): void;
  login(done: (answer: FacebookWebAnswer) => void, options: object): void;
}

interface FacebookWebAnswer {
  status?: string;
  authResponse?: { accessToken: string } | null;
}

const page = globalThis as {
  FB?: FacebookSdk;
  /** callback that Facebook's script calls as soon as it can be used */
  fbAsyncInit?: () => void;
};

/**
 * Milliseconds that `setUp` waits for the script's callback.
 */
const PATIENCE = 3000;
const CANCELLED = '4201';

export class FacebookSignInProvider implements SignInProvider {
  readonly name = 'facebook';
  /**
   * Has to stand before `#isReady`: fields are initialised in order, so a later initialiser would
   * overwrite the resolver with this empty function.
   */
  #setReady = () => {};
  readonly #isReady = new Promise<void>((resolve) => {
    this.#setReady = resolve;
  });
  readonly #library = new WebLibrary({
    address: () => pageValues.fbNewConfig.library ?? 'https://connect.facebook.net/en_US/sdk.js',
    find: () => page.FB,
    // The time-out resolves instead of rejecting, so loading goes on after 3 seconds even if
    // `fbAsyncInit` is never called.
    setUp: () => Promise.race([this.#isReady, new Promise((resolve) => setTimeout(resolve, PATIENCE))]),
  });

  constructor(private readonly services: Pick<SignInServices, 'nativeShell' | 'reports'>) {}

  /** Sets the callback for Facebook's script. The script itself is loaded later, by `prepare`, because the first view
   *  waits for `init`. */
  init(): void {
    if (this.services.nativeShell.isPresent) return;
    page.fbAsyncInit = () => {
      page.FB?.init({ appId: pageValues.fbNewConfig.appId, cookie: true, xfbml: false, version: 'v19.0' });
      this.#setReady();
    };
  }

  async prepare(): Promise<boolean> {
    if (!this.services.nativeShell.isPresent && pageValues.fbNewConfig.appId) await this.#library.load();
    return false;
  }

  async signIn(): Promise<ProviderAnswer> {
    return { token: await (this.services.nativeShell.isPresent ? this.#askPhone() : this.#askBrowser()) };
  }

  async #askPhone(): Promise<{ accessToken: string }> {
    // The code is compared as text, so both 4201 and '4201' count as cancelled.
    const answer = await this.services.nativeShell.signIn.facebook().catch((error) => {
      if (String(error?.errorCode) === CANCELLED) throw new SignInError('facebook_login_cancelled');
      throw this.#failure(`Facebook login error: ${quote(error)}`);
    });
    // A missing `authResponse` takes the same path as a missing token: it is reported and refused.
    const { accessToken } = answer.authResponse ?? {};
    if (!accessToken) throw this.#failure(`Invalid facebook response: ${quote(answer)}`);
    // The other fields of the response stay in the token.
    return { ...answer.authResponse, accessToken };
  }

  async #askBrowser(): Promise<{ accessToken: string }> {
    if (!pageValues.fbNewConfig.appId) throw new Error('The page has no id for Facebook');
    const sdk = await this.#library.load();
    const { status, authResponse } = await new Promise<FacebookWebAnswer>((resolve) =>
      sdk.login(resolve, { scope: 'public_profile,email' }),
    );
    // A status of "connected" with a null `authResponse` still counts as cancelled.
    if (status !== 'connected' || !authResponse) throw new SignInError('facebook_login_cancelled');
    return authResponse;
  }

  /**
   * Returns the error instead of throwing it, so that callers write `throw` and the compiler sees
   * that the path ends.
   */
  #failure(report: string): SignInError {
    this.services.reports.trackError(report);
    return new SignInError('vemora_login_error', texts.clientFacebookLoginError);
  }
}
