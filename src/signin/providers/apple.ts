import { parseAddress } from '../../toolkit/parse-address';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { ProviderAnswer, SignInProvider } from './provider';
import { quote } from './quote';
import { WebLibrary } from './web-library';

interface AppleAuth {
  init(options: object): void;
  signIn(): Promise<AppleWebAnswer>;
}

interface AppleWebAnswer {
  authorization?: { id_token?: string; state?: string };
  /** e-mail address and name; Apple sends them only with a user's first sign-in */
  user?: { email?: string; name?: { firstName?: string; lastName?: string } };
}

const page = globalThis as { AppleID?: { auth: AppleAuth } };

/** Path on our site that hands Apple's token over to the phone's application. */
const HAND_OVER = '/apple-handover';

const cancelled = () => new SignInError('apple_login_cancelled');

/** Sign-in with Apple. A press opens Apple's own window: by a plugin on newer iPhones, by an in-app browser on other
 *  phones, and by Apple's script in a browser. */
export class AppleSignInProvider implements SignInProvider {
  readonly name = 'apple';
  /** address of Apple's sign-in page, for phones without the plugin */
  appleAuthUrl = '';
  readonly #library = new WebLibrary({
    address: () =>
      pageValues.appleConfig.library ??
      'https://appleid.cdn-apple.com/appleauth/static/jsapi/appleid/1/en_US/appleid.auth.js',
    find: () => page.AppleID?.auth,
    setUp: (auth) => {
      const { client_id: clientId, redirect_uri: redirectURI } = pageValues.appleConfig.token_validation;
      // With a popup, the page stays open, and the call that has opened the popup resolves with the result.
      auth.init({ clientId, scope: 'name email', redirectURI, state: '', nonce: '', usePopup: true });
    },
  });

  constructor(private readonly services: Pick<SignInServices, 'nativeShell' | 'reports'>) {}

  init(): void {
    const { site = 'https://appleid.apple.com', token_validation: service } = pageValues.appleConfig;
    const query = [
      `client_id=${service.client_id}`,
      `redirect_uri=${encodeURIComponent(service.redirect_uri)}`,
      `response_type=${encodeURIComponent('code id_token')}`,
      'response_mode=form_post',
    ];
    this.appleAuthUrl = `${site}/auth/authorize?${query.join('&')}`;
  }

  async prepare(): Promise<boolean> {
    if (!this.services.nativeShell.isPresent && this.#hasId) await this.#library.load();
    return false;
  }

  async signIn(): Promise<ProviderAnswer> {
    const { device, isPresent } = this.services.nativeShell;
    if (!isPresent) return this.#askBrowser();
    return device.system === 'ios' && device.majorVersion >= 13 ? this.#askPhone() : this.#askInWindow();
  }

  get #hasId(): boolean {
    return pageValues.appleConfig.token_validation.client_id !== '';
  }

  async #askPhone(): Promise<ProviderAnswer> {
    const answer = await this.services.nativeShell.signIn.apple().catch(() => undefined);
    if (!answer?.identityToken) throw cancelled();
    const { identityToken: token, fullName, email } = answer;
    return { token, fullName, email };
  }

  async #askInWindow(): Promise<ProviderAnswer> {
    const token = await this.services.nativeShell.signIn.askInBrowser(this.appleAuthUrl, readHandOver);
    if (!token) throw cancelled();
    return { token };
  }

  async #askBrowser(): Promise<ProviderAnswer> {
    const { reports } = this.services;
    const auth = await this.#loadForPress();
    const { authorization, user } = await auth.signIn().catch((error) => {
      reports.trackLoginError(`Apple login error: ${quote(error)}`);
      throw cancelled();
    });
    // We send no `state`, so a response that contains a `state` belongs to another request.
    if (authorization?.state) reports.trackLoginError('Apple answered with a state that is not ours');
    if (!authorization?.id_token || authorization.state) throw cancelled();
    const { firstName: givenName, lastName: familyName } = user?.name ?? {};
    return { token: authorization.id_token, email: user?.email, fullName: user && { givenName, familyName } };
  }

  async #loadForPress(): Promise<AppleAuth> {
    try {
      if (!this.#hasId) throw new Error('The page has no id for it');
      return await this.#library.load();
    } catch (error) {
      if (error instanceof SignInError) throw error;
      this.services.reports.trackLoginError(`Apple's library is missing: ${error}`);
      throw cancelled();
    }
  }
}

/** Returns the token in an address that the in-app browser visits. Only the hand-over page of our own site counts,
 *  because any other page could make up a token. */
function readHandOver(address: string): string | undefined {
  const ours = new URL(pageValues.appleConfig.token_validation.redirect_uri, location.href);
  const page = parseAddress(address);
  if (page?.origin !== ours.origin || page.pathname !== HAND_OVER) return undefined;
  return page.hash.split('=')[1] ?? '';
}
