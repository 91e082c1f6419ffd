import { expectUpgrade } from '../../platform/identity/anonymous-upgrade';
import type { ProviderToken } from '../../platform/identity/key-record-service';
import { stored } from '../../shell/storage/keys';
import { parseJson } from '../../shell/storage/stored-value';
import { timeZoneOffset } from '../flows/token-exchange';
import { pageValues } from '../page-values';
import { replyError } from '../server/sign-in-server';
import type { SignInServices } from '../services';
import { ServerTextError } from '../sign-in-error';
import { storedHere } from '../stored-keys';
import type { ProfileData, ProviderName } from '../user-data';

type Needs = Pick<SignInServices, 'languageService' | 'loginService' | 'server' | 'visitor'>;

interface Account {
  email: string;
  password: string;
  /** empty until the person has chosen a way to sign in */
  provider: ProviderName | '';
  token: ProviderToken | null;
  /** id by which a partner knows the person; only if the partner's site has sent the person here */
  subId?: string;
}

interface Registration {
  token?: { accessToken: string };
}

/** Collects the data for a new account over several screens, then registers the account and signs in. */
export class SignUpService {
  /** Scripts of clinics read and change this object. */
  readonly account: Account = { email: '', password: '', provider: '', token: '' };
  profile: ProfileData = {};
  verificationCode?: string;
  signatureData?: object;
  acceptedTermsList?: object[];
  #registration?: Registration;
  /** True if the response to the registration was lost. The account may then already exist. */
  #isUncertain = false;
  #signingUp?: Promise<string | undefined>;

  constructor(private readonly services: Needs) {}

  setEmail(email = ''): void {
    this.account.email = email;
  }

  getEmail(): string {
    return this.account.email;
  }

  getProvider(): ProviderName | '' {
    return this.account.provider;
  }

  setSubId(subId: string): void {
    this.account.subId = subId;
  }

  setPassword(password: string): void {
    Object.assign(this.account, { password, provider: 'amazon' });
  }

  setSocialLoginToken(token: ProviderToken | null, provider: ProviderName): void {
    Object.assign(this.account, { token, provider });
  }

  setVerificationCode(code = ''): void {
    this.verificationCode = code;
  }

  getVerificationCode(): string | undefined {
    return this.verificationCode;
  }

  /** Returns the data entered so far, to fill the form again after the user went back. */
  getEssentials(): ProfileData {
    return this.profile;
  }

  /** Adds data to the profile of the new account. */
  setEssentials(data: object): void {
    this.profile = { ...this.profile, ...data };
  }

  updateSignatureData(data: object): void {
    this.signatureData = data;
  }

  getSignatureData(): object | undefined {
    return this.signatureData;
  }

  updateAcceptedTermsList(list: object[]): void {
    this.acceptedTermsList = list;
  }

  /** Registers the account and signs in. Idempotent: repeated and parallel calls never register anybody twice. Resolves
   *  with the access token if one was requested. */
  signUpUser({ requestAccessToken }: { requestAccessToken?: boolean } = {}): Promise<string | undefined> {
    this.#signingUp ??= this.#signUp(requestAccessToken).finally(() => {
      this.#signingUp = undefined;
    });
    return this.#signingUp;
  }

  async #signUp(requestAccessToken?: boolean): Promise<string | undefined> {
    this.services.visitor.recallFamilyInvitation();
    this.#registration ??= await this.#register(requestAccessToken);
    if (this.#registration.token) return this.#registration.token.accessToken;
    await this.loginNewUser();
    return undefined;
  }

  async loginNewUser(): Promise<void> {
    const { loginService, visitor } = this.services;
    const { email, password, provider, token } = this.account;
    if (provider !== 'amazon') return loginService.loginNewAccount(provider as ProviderName, token);
    if (visitor.anonymousUser) expectUpgrade(stored, { provider, email });
    visitor.updateEmail(email);
    visitor.updatePassword(password);
    await loginService.loginWithCredentials();
  }

  async #register(requestAccessToken?: boolean): Promise<Registration> {
    const { server } = this.services;
    const request = server.ask(`${server.apiRoot}registerNewProfile`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...this.#body(), requestAccessToken }),
    });
    const { response, text } = await request.catch((error) => {
      this.#isUncertain = true;
      throw error;
    });
    if (response.status === 409 && this.#isUncertain) return {};
    // The texts of these errors are written for the user.
    if (response.status === 400 || response.status === 409) throw new ServerTextError(text);
    if (response.status !== 200) throw replyError({ response, text }, 'registerNewProfile');
    return parseJson<Registration>(text) ?? {};
  }

  #body(): object {
    const { languageService, visitor } = this.services;
    const extraAccountData = this.#extraAccountData();
    const takesOver = extraAccountData.anonymousUser || extraAccountData.resetAccountId;
    const common = {
      account: { ...this.account, extraAccountData },
      ...(takesOver ? withoutEmpty(this.profile) : this.profile),
      language: languageService.userLanguage,
      timezoneOffset: timeZoneOffset(),
    };
    const acceptedTermsList = this.acceptedTermsList;
    const verificationCode = this.verificationCode;
    if (!pageValues.isVemoraApp) return { ...common, acceptedTermsList, verificationCode };
    return {
      ...common,
      signatureData: this.signatureData,
      acceptedTermsList,
      loginForms: pageValues.loginForms,
      verificationCode,
      isFromFamilyInvitation: Boolean(visitor.getFamilyInvitationData()?.code),
    };
  }

  /** Returns further fields for the request that creates the account. */
  #extraAccountData() {
    const { visitor } = this.services;
    return {
      // Id of a user who has no account yet. The new account takes over their data.
      anonymousUser: visitor.anonymousUser?.id ?? '',
      pass: visitor.anonymousUser?.anonymousPass ?? '',
      // Id of a profile that a clinic has created for the patient in advance. The new account takes over its data.
      resetAccountId: visitor.getResetAccountId(),
      initialCountryCode: storedHere.initialCountryCode.read() ?? null,
    };
  }
}

/** Removes empty fields. They would overwrite the values in a profile that the new account takes over. */
function withoutEmpty({ coreSharedProfile, ...fields }: ProfileData): ProfileData {
  return { ...filled(fields), ...(coreSharedProfile && { coreSharedProfile: filled(coreSharedProfile) }) };
}

const filled = (fields: object) => Object.fromEntries(Object.entries(fields).filter(([, value]) => !isEmpty(value)));

function isEmpty(value: unknown): boolean {
  const values = typeof value === 'object' && value ? Object.values(value) : [value];
  return values.length > 0 && values.every((entry) => entry === '' || entry === null);
}

/** Holds the account that is being created. `reset` is called whenever the person submits an e-mail address, or signs
 *  in with a provider such as Google. */
export class SignUp {
  current: SignUpService;

  constructor(private readonly services: Needs) {
    this.current = new SignUpService(services);
  }

  reset(): void {
    this.current = new SignUpService(this.services);
  }
}
