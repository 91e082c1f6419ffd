import { config } from '../../config';
import { texts } from '../../localization';
import { closeSignInWindow } from '../../shell/site/sign-in-window';
import { stored } from '../../shell/storage/keys';
import { withoutPrivateKeys } from '../../shell/user/user-data';
import { parseAddress } from '../../toolkit/parse-address';
import { decode } from '../page-address';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import { storedHere } from '../stored-keys';
import type { ProviderName, SignInData } from '../user-data';

type Needs = Pick<
  SignInServices,
  'app' | 'languageService' | 'messages' | 'page' | 'privateKeys' | 'server' | 'specificService' | 'terms' | 'visitor'
>;

/** Values of one user, removed when another user signs in. */
const OF_SIGN_IN = [
  stored.sessionCookie,
  stored.registrationEmail,
  stored.profileName,
  stored.currentImageData,
  stored.currentUserPrivateKey,
];

/** Stores on the device what the home page needs, and opens the home page. */
export class HandOver {
  constructor(private readonly services: Needs) {}

  /** Stores `session`, `provider` and the user data after a sign-in to an account. */
  storeLoginVemoData(data: SignInData, provider: ProviderName, session?: string | null): void {
    const { anonymousUpdated, realEmail } = data.loginInfo ?? {};
    this.storeSession(data, session);
    stored.provider.write(provider);
    stored.vemoIsSocialUser.write(true);
    // The anonymous user's data now belongs to the account, so this device forgets the anonymous user.
    if (anonymousUpdated) for (const key of [stored.vemoCurrentUser, stored.familyInvitationCode]) key.remove();
    this.services.visitor.email = realEmail ?? '';
    stored.userEmail.write(realEmail ?? '');
    if (realEmail) stored.registrationEmail.write(realEmail);
    if (data.language) this.services.languageService.userLanguage = data.language;
  }

  /** Stores the session and the user data, but not the private keys, which have their own protected storage. */
  storeSession(data: SignInData, session?: string | null): void {
    // If another user has signed in, removes the values of the previous user. The new sign-in doesn't always overwrite
    // them.
    if (String(stored.vemo.read()?.id) !== String(data.id)) for (const value of OF_SIGN_IN) value.remove();
    if (session) stored.sessionCookie.write(session);
    // Removes the device's token for notifications. The home page then registers the device again, and from then on the
    // service sends this user's notifications to it.
    stored.deviceToken.remove();
    stored.vemo.write(withoutPrivateKeys(data));
  }

  /** Opens the home page, unless the user declines the terms. Shows errors itself. */
  async redirectToHome(): Promise<void> {
    const { app, languageService, messages, page } = this.services;
    try {
      await this.onBeforeRedirectToHome();
      const native = `home.${knownLanguage(languageService.userLanguage)}.html`;
      app.showLoading();
      storedHere.formVisit.remove();
      if (!closeSignInWindow()) page.openPage(page.isNativeShell ? native : this.getWebLocation());
      // Stays pending until the browser leaves the page. Meanwhile the form is busy, because another press would sign
      // in again.
      await new Promise(() => {});
    } catch (error) {
      app.hideLoading();
      messages.showError(error);
    }
  }

  async onBeforeRedirectToHome(): Promise<void> {
    const { specificService, visitor } = this.services;
    const data = visitor.loggedVemoData;
    // There is no user data after `tryLoginWithOrdavio`, the sign-in with an account at a partner. These users aren't
    // asked to accept the terms.
    if (!data) return;
    await specificService.onBeforeRedirectToHome(data);
    await this.checkTermsAccepted(data);
  }

  /** Asks the user to accept the terms, and rejects if the user declines. */
  async checkTermsAccepted({ termsAccepted }: Pick<SignInData, 'termsAccepted'>): Promise<void> {
    const { privateKeys, server, terms } = this.services;
    if (termsAccepted || config.isWhiteLabel) return;
    const key = privateKeys.read();
    // Removes the private key until the user has accepted the terms. If the key stayed on the device, a user who closes
    // the page now would be signed in without having accepted.
    privateKeys.clear();
    await new Promise<void>((resolve, reject) => {
      const decline = () => {
        // Without the private key, the next visit begins with a sign-in, even if this request fails.
        server.endSession().catch(() => {});
        reject(new SignInError('vemora_terms_not_accepted'));
      };
      terms.navigateToAcceptTerms(resolve, decline, { labelForLoggedUser: true }).catch(reject);
    });
    if (key) await privateKeys.write(key);
  }

  /** Returns the address that a browser opens after the sign-in. */
  getWebLocation(): string {
    return this.#targetPage() ?? `/m/${location.search}`;
  }

  /** Returns the page to open after the sign-in, if the address names one. */
  #targetPage(): string | undefined {
    const parts = location.href.split(/[?&#]/);
    const target = parts.find((part) => part.startsWith('target_page'))?.split('=')[1];
    if (target) return sitePath(decode(target));
    return parts.some((part) => part.startsWith('oauth')) ? this.#authorization(parts) : undefined;
  }

  /** Returns the address of the page where the user grants another application access (OAuth). */
  #authorization(parts: string[]): string {
    const { privateKeys, visitor } = this.services;
    const given = Object.fromEntries(parts.map((part) => [part.split('=', 1)[0], part.slice(part.indexOf('=') + 1)]));
    const values = {
      client_id: given.client_id,
      redirect_uri: escaped(decode(given.redirect_uri)),
      response_type: given.response_type,
      grant_type: given.grant_type,
      state: given.state,
      userId: visitor.loggedUserId,
      privateKey: escaped(privateKeys.read()?.privateKey),
    };
    const query = Object.entries(values).map(([name, value]) => `${name}=${value ?? ''}`);
    return `/authorize?${query.join('&')}`;
  }
}

/** Returns `target` as a path on this site: no link may send users to another site (open redirect). */
function sitePath(target = ''): string | undefined {
  const path = `/${target.replace(/^\/+/, '')}`;
  // Browsers drop some characters of a path and turn others into slashes. So the parsed address is checked, not the
  // text.
  const isHere = parseAddress(path, location.href)?.origin === location.origin;
  return isHere && path !== '/' ? path : undefined;
}

/** Escapes `value` for a query, but only "%", "&", "#", "+" and spaces, which would change the value or end it. */
const escaped = (value = '') => value.replace(/[%&#+\s]/g, encodeURIComponent);

/** Returns the user's language if the home page exists in that language. Otherwise returns the language of this
 *  page. */
const knownLanguage = (language: string) =>
  config.supportedLanguages.some(({ id }) => id === language) ? language : texts._language;
