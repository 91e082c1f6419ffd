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

/** Of whoever signed in last. The last two were left for a viewer page that may never have come. */
const OF_SIGN_IN = [
  stored.sessionCookie,
  stored.registrationEmail,
  stored.profileName,
  stored.currentImageData,
  stored.currentUserPrivateKey,
];

/** Leaves on the device what the home page reads, and opens it. */
export class HandOver {
  constructor(private readonly services: Needs) {}

  /** After a sign-in to an account. */
  storeLoginVemoData(data: SignInData, provider: ProviderName, session?: string | null): void {
    const { anonymousUpdated, realEmail } = data.loginInfo ?? {};
    this.storeSession(data, session);
    stored.provider.write(provider);
    stored.vemoIsSocialUser.write(true);
    // The anonymous data belongs to the account now.
    if (anonymousUpdated) for (const key of [stored.vemoCurrentUser, stored.familyInvitationCode]) key.remove();
    this.services.visitor.email = realEmail ?? '';
    stored.userEmail.write(realEmail ?? '');
    if (realEmail) stored.registrationEmail.write(realEmail);
    if (data.language) this.services.languageService.userLanguage = data.language;
  }

  /** Without the user's private keys, which have a protected place of their own. */
  storeSession(data: SignInData, session?: string | null): void {
    // What this sign-in doesn't bring would otherwise be that of the last user.
    if (String(stored.vemo.read()?.id) !== String(data.id)) for (const value of OF_SIGN_IN) value.remove();
    if (session) stored.sessionCookie.write(session);
    // The service is to learn that the device's notifications are this user's from now on.
    stored.deviceToken.remove();
    stored.vemo.write(withoutPrivateKeys(data));
  }

  /** Nothing happens when the user declines the terms. Says itself what went wrong. */
  async redirectToHome(): Promise<void> {
    const { app, languageService, messages, page } = this.services;
    try {
      await this.onBeforeRedirectToHome();
      const native = `home.${knownLanguage(languageService.userLanguage)}.html`;
      app.showLoading();
      storedHere.formVisit.remove();
      if (!closeSignInWindow()) page.openPage(page.isNativeShell ? native : this.getWebLocation());
      // Until the page has left, its form stays busy: another press would sign in once more.
      await new Promise(() => {});
    } catch (error) {
      app.hideLoading();
      messages.showError(error);
    }
  }

  async onBeforeRedirectToHome(): Promise<void> {
    const { specificService, visitor } = this.services;
    const data = visitor.loggedVemoData;
    // A partner's link signs in without asking anything.
    if (!data) return;
    await specificService.onBeforeRedirectToHome(data);
    await this.checkTermsAccepted(data);
  }

  /** Asks whoever has not accepted the terms. Until they have, nobody is signed in: they may also close the page. Fails when
   *  they decline. */
  async checkTermsAccepted({ termsAccepted }: Pick<SignInData, 'termsAccepted'>): Promise<void> {
    const { privateKeys, server, terms } = this.services;
    if (termsAccepted || config.isWhiteLabel) return;
    const key = privateKeys.read();
    privateKeys.clear();
    await new Promise<void>((resolve, reject) => {
      const decline = () => {
        // Without the key the next start asks for a sign-in, whether or not the service has heard of this.
        server.endSession().catch(() => {});
        reject(new SignInError('vemora_terms_not_accepted'));
      };
      terms.navigateToAcceptTerms(resolve, decline, { labelForLoggedUser: true }).catch(reject);
    });
    if (key) await privateKeys.write(key);
  }

  /** what a browser opens after the sign-in */
  getWebLocation(): string {
    return this.#targetPage() ?? `/m/${location.search}`;
  }

  /** Where the page's address wants to go on: a page of the site, or an outside application that asks for access. */
  #targetPage(): string | undefined {
    const parts = location.href.split(/[?&#]/);
    const target = parts.find((part) => part.startsWith('target_page'))?.split('=')[1];
    if (target) return sitePath(decode(target));
    return parts.some((part) => part.startsWith('oauth')) ? this.#authorization(parts) : undefined;
  }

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

/** A path of this site, or nothing: after a sign-in a link must not lead to another one. */
function sitePath(target = ''): string | undefined {
  const path = `/${target.replace(/^\/+/, '')}`;
  // Browsers drop some characters and turn others into slashes, so what counts is where the path would lead.
  const isHere = parseAddress(path, location.href)?.origin === location.origin;
  return isHere && path !== '/' ? path : undefined;
}

/** Only what would end the value or begin another one. */
const escaped = (value = '') => value.replace(/[%&#+\s]/g, encodeURIComponent);

/** Each page exists once for each language; the user's may have none. */
const knownLanguage = (language: string) =>
  config.supportedLanguages.some(({ id }) => id === language) ? language : texts._language;
