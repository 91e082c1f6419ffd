import { codeOf, OFFLINE } from '../../platform/identity/identity-error';
import type { ProviderToken } from '../../platform/identity/key-record-service';
import { segment } from '../../shell/requests/rest-path';
import { stored } from '../../shell/storage/keys';
import { providers } from '../providers';
import type { ProviderAnswer, SignInProvider } from '../providers/provider';
import { readExchange } from '../server/sign-in-server';
import type { SignInServices } from '../services';
import { ExistingAccountError, SignInError } from '../sign-in-error';
import { storedHere } from '../stored-keys';
import type { Arrival, NewIdentity, ProviderName, SignInData, SignInResult, SocialProviderName } from '../user-data';
import { confirmAccount } from './confirm-account';
import { proveSecondFactor } from './prove-second-factor';
import { sendToken, timeZoneOffset } from './token-exchange';

/** Called with the user data after a sign-in, to open the next view. */
export type GoOn = (userData: SignInData) => unknown;

/** Signs users in: with a password, with another provider, or without an account. */
export class LoginService {
  readonly #providers: SignInProvider[];
  #lastReset = '';
  /** E-mail address, code and new password of the latest password reset whose response was lost, as one text. It is
   *  unknown whether the service has set this password. Empty if there is no such reset. */
  #lostReset = '';
  #giveUpProvider = () => {};

  constructor(private readonly services: SignInServices) {
    this.#providers = providers.map((create) => create(services));
  }

  /** Initialises the providers. The first view waits for this. */
  initProviders(): Promise<unknown> {
    return Promise.all(this.#providers.map(async (provider) => provider.init()));
  }

  /** Resolves with true if the provider has put a button of its own into `place`, over the page's button. */
  prepareProvider(name: SocialProviderName, place: HTMLElement): Promise<boolean> {
    return this.#provider(name)
      .prepare(place)
      .catch(() => false);
  }

  /** Resolves with the user data, or passes it to `goOn` if the user has to enter a code first. */
  async loginWithCredentials(goOn?: GoOn): Promise<SignInData | undefined> {
    try {
      return await this.#provePassword(goOn);
    } catch (error) {
      if (codeOf(error) !== 'UserNotConfirmedException') throw error;
      return confirmAccount(this.services, () => this.#provePassword(goOn), goOn);
    }
  }

  async #provePassword(goOn?: GoOn): Promise<SignInData | undefined> {
    const { identity, visitor } = this.services;
    const keys = await identity.load();
    const answer = await keys.loginCognitoUser(visitor.email, visitor.password);
    if (answer.success) return this.#finishCredentials(answer.token);
    const finish = (token: string, isRemembered: boolean) => this.#finishCredentials(token, isRemembered);
    return proveSecondFactor(answer, this.services, finish, goOn);
  }

  /** Sends a code for `resetPassword` by e-mail. */
  async forgotPassword(): Promise<unknown> {
    const { identity, visitor } = this.services;
    return (await identity.load()).forgotPassword(visitor.email);
  }

  /** Sets the new password, then signs in like `loginWithCredentials`. */
  async resetPassword(goOn?: GoOn): Promise<SignInData | undefined> {
    const { specificService } = this.services;
    const refusal = await this.#setPassword();
    const userData = await this.loginWithCredentials(
      goOn && ((data) => specificService.onResetPassword().then(() => goOn(data))),
    ).catch((error) => Promise.reject(refusal && codeOf(error) === 'NotAuthorizedException' ? refusal : error));
    if (userData) await specificService.onResetPassword();
    return userData;
  }

  /** Sets the new password. If the reply to an earlier, identical attempt was lost, the service may have set the
   *  password already, and then refuses the code because it is used up. In this case, resolves with the error instead
   *  of rejecting, so that the caller can try to sign in with the new password. */
  async #setPassword(): Promise<unknown> {
    const { email, code, password } = this.services.visitor;
    const reset = JSON.stringify([email, code, password]);
    // A code works only once, and this code has already set this password.
    if (reset === this.#lastReset) return;
    const keys = await this.services.identity.load();
    try {
      await keys.resetPassword(email, code, password);
      this.#lastReset = reset;
    } catch (error) {
      const isLost = codeOf(error) === OFFLINE;
      if (isLost || reset !== this.#lostReset) {
        if (isLost) this.#lostReset = reset;
        throw error;
      }
      return error;
    }
  }

  loginGoogle(): Promise<void> {
    return this.#loginWith('google');
  }

  loginFacebook(): Promise<void> {
    return this.#loginWith('facebook');
  }

  loginApple(): Promise<void> {
    return this.#loginWith('apple');
  }

  /** Signs in with a provider's token and opens the next view. If the provider's user has no account here yet, this
   *  begins the registration. */
  loginWithSocialProvider(provider: SocialProviderName, token: ProviderToken, extra?: object): Promise<void> {
    stored.provider.remove();
    return this.#goOn(async () => {
      const { vemoData, ...proof } = await sendToken(token, provider, this.services);
      if (!vemoData.newRegistrationAccount) return this.onLoginSuccess({ ...proof, vemoData });
      const { current } = this.services.signUp;
      current.setEmail(vemoData.newRegistrationAccount.realEmail);
      current.setSocialLoginToken(token, provider);
      return vemoData;
    }, extra);
  }

  /** Signs in to an account that was just created. Opens no view. */
  async loginNewAccount(provider: ProviderName, token: ProviderToken | null): Promise<void> {
    await this.onLoginSuccess(withAccount(await sendToken(token, provider, this.services)));
  }

  /** Signs in a user whom a partner's site has sent here, or begins their registration. */
  loginSAML(vemoData: SignInData | NewIdentity | undefined): Promise<void> {
    return this.#goOn(async () => {
      if (!vemoData) throw new Error('The partner sent no user data');
      if (!vemoData.newRegistrationAccount) return this.onLoginSuccess({ provider: 'nobrix', token: null, vemoData });
      const { newRegistrationAccount } = vemoData;
      const { current } = this.services.signUp;
      current.setEmail(newRegistrationAccount.realEmail);
      current.setSocialLoginToken(null, 'nobrix');
      if (newRegistrationAccount.subId) current.setSubId(newRegistrationAccount.subId);
      return vemoData;
    });
  }

  /** Signs the visitor in as an anonymous user, without an account. That user can sign in only on this device. */
  loginAnonymously(): Promise<void> {
    return this.#goOn(async () => {
      const { identity, visitor } = this.services;
      const userData = await this.setupAnonymousUser();
      visitor.loggedVemoData = userData;
      await (await identity.load()).prepareSecurityKeyForAnonymous(userData);
      stored.provider.write('anonymous');
      visitor.keepFamilyInvitation();
      return userData;
    });
  }

  /** Opens the next view after a sign-in: the profile form, a doctor's form, or the home page. */
  async navigateToMain(userData: Arrival, extra?: object): Promise<void> {
    await this.services.specificService.navigateToMain(userData, extra);
  }

  async #loginWith(name: SocialProviderName): Promise<void> {
    const { token, fullName, email } = await this.#askProvider(name);
    this.services.signUp.reset();
    if (email && fullName) storedHere.appleAccountData.write(fullName);
    await this.loginWithSocialProvider(name, token, fullName);
  }

  #askProvider(name: SocialProviderName): Promise<ProviderAnswer> {
    // If the provider's window is hidden behind another one, the user may press the button again. The first attempt is
    // then cancelled, so that only the new one counts.
    this.#giveUpProvider();
    return new Promise((resolve, reject) => {
      this.#giveUpProvider = () => reject(new SignInError(`${name}_login_cancelled`));
      this.#provider(name).signIn().then(resolve, reject);
    });
  }

  #provider(name: SocialProviderName): SignInProvider {
    const provider = this.#providers.find((entry) => entry.name === name);
    if (!provider) throw new Error(`This page has no sign-in with "${name}"`);
    return provider;
  }

  async #goOn(signIn: () => Promise<Arrival>, extra?: object): Promise<void> {
    const { accountViews, app, messages, navigation } = this.services;
    app.showLoading();
    try {
      await this.navigateToMain(await signIn(), extra);
    } catch (error) {
      app.hideLoading();
      if (error instanceof ExistingAccountError) {
        messages.markHandled(error);
        navigation.navigate(await accountViews.getExistingAccountView(error.foundExistingAccount));
      } else messages.showError(error);
      // The caller has to know that the sign-in failed. If the caller shows the error too, the user still sees only one
      // message, because `showError` shows each error only once.
      throw error;
    }
  }

  async #finishCredentials(token: string, isDeviceRemembered = false): Promise<SignInData> {
    (await this.services.identity.load()).expectUser('amazon', token);
    const result = withAccount(await sendToken(token, 'amazon', this.services));
    if (isDeviceRemembered) await this.services.server.sendRequest('updateDevices', 'POST', { devices: true });
    return this.onLoginSuccess(result);
  }

  /** Remembers the signed-in user, and prepares their private key. */
  async onLoginSuccess({ provider, token, vemoData }: SignInResult): Promise<SignInData> {
    const { identity, visitor } = this.services;
    visitor.loggedVemoData = vemoData;
    visitor.loggedUserId = String(vemoData.id);
    await (await identity.load()).prepareSecurityKeyForUser(provider, token, vemoData);
    return vemoData;
  }

  /** Requests a session for this device's anonymous user. */
  async setupAnonymousUser(): Promise<SignInData> {
    const { handOver, languageService, server, terms } = this.services;
    const user = stored.vemoCurrentUser.read() ?? { language: languageService.userLanguage };
    const query = `tzOffset=${timeZoneOffset()}&${terms.userAccepted ? 'userAccepted=true' : ''}`;
    const answer = await server.exchange(`/user-data-mobile${segment(user)}?${query}`, { method: 'GET' });
    const { data, session } = readExchange<SignInData>(answer, '_setupAnonymousUser');
    handOver.storeSession(data, session);
    stored.vemoIsSocialUser.write(false);
    if (data.language) languageService.userLanguage = data.language;
    if (data.user) stored.vemoCurrentUser.write(data.user);
    return data;
  }
}

function withAccount({ vemoData, ...proof }: SignInResult<SignInData | NewIdentity>): SignInResult {
  if (vemoData.newRegistrationAccount) throw new Error(`${proof.provider}_user_not_existing`);
  return { ...proof, vemoData };
}
