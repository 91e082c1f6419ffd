/*
 * Signs a person in with e-mail and password and then reads or changes the second factors and
 * remembered devices of that account. `authenticateUser` comes first: it stores the user object on
 * which the later requests are made, also when the pool still asks for a code, which then goes to
 * `sendMfaCode`. A factor is added in two steps: `addUserPhone` or `enableSoftwareTokenMfa`
 * prepares it, and `verifySmsMfa` or `verifySoftwareTokenMfa` checks a code before turning it on.
 */
import type { SignInPage } from './identity-page';
import { type CodeRequired, type MfaType, signIn } from './password-sign-in';
import { pause, type SecurityKeyService } from './security-key-service';
import { poolCall, poolResult, reported } from './user-pool-call';
import type { CognitoUser, CognitoUserAttribute, CognitoUserSession, UserData } from './user-pool-client';

export interface UserPhone {
  phoneNumber?: string;
  phoneNumberVerified: boolean;
}

/** Changes the second factors of an account. All methods act on the account for which `authenticateUser` was called
 *  last. */
export class MfaHelper {
  /**
   * Set as soon as the password is accepted, so it may belong to a sign-in that still waits for
   * its code.
   */
  private user?: CognitoUser;
  /** secret of the authenticator app that is being added */
  secretCode = '';
  /**
   * address as given to `authenticateUser`, without the tenant prefix that the user name in the
   * pool may have
   */
  email = '';
  /** largest number of devices that the user pool lists in one response */
  readonly devicesAtOnce = 60;

  constructor(
    private readonly service: SecurityKeyService,
    private readonly page: SignInPage,
  ) {}

  wait(): Promise<void> {
    return pause();
  }

  async authenticateUser(email: string, password: string): Promise<{ success: true } | CodeRequired> {
    this.email = email;
    await this.wait();
    return this.authenticateUserInternal(email, password);
  }

  /**
   * Does the sign-in without the pause. The ID token is left out of the result, so callers learn
   * only whether a code is needed.
   */
  async authenticateUserInternal(email: string, password: string): Promise<{ success: true } | CodeRequired> {
    const user = this.service.getCognitoUser(email);
    const outcome = await this.reported(signIn(user, this.service.getUsername(email), password));
    // Replaces `this.user` only after a successful request. The patient may already have received a code after an
    // earlier sign-in, and that code works only together with the user object of that sign-in. So if this attempt
    // fails, the earlier object is still needed.
    this.user = user;
    return outcome.success ? { success: true } : outcome;
  }

  /**
   * Completes a sign-in that ended in `CodeRequired`; `mfaType` has to be the one from that
   * outcome. `checkLoginCode` already reports errors to the page, so wrapping it in `reported`
   * would track them twice.
   */
  async sendMfaCode(code: string, mfaType: MfaType): Promise<{ success: true }> {
    await this.service.checkLoginCode(this.signedIn(), code, mfaType);
    return { success: true };
  }

  async checkUserPhone(): Promise<UserPhone> {
    const user = this.signedIn();
    const list = await this.reported(poolResult<CognitoUserAttribute[]>((done) => user.getUserAttributes(done)));
    // Turns the list into a lookup by name. An attribute that the account lacks gives undefined,
    // hence no number and "not verified". Values are texts, which is why the flag is compared with
    // 'true'.
    const attributes = new Map(list.map(({ Name, Value }) => [Name, Value]));
    return {
      phoneNumber: attributes.get('phone_number'),
      phoneNumberVerified: attributes.get('phone_number_verified') === 'true',
    };
  }

  /** Changes the telephone number. The user pool then sends a code for `confirmPhoneNumber` to the new number. */
  async addUserPhone(phoneNumber: string): Promise<void> {
    const user = this.signedIn();
    const changes = [{ Name: 'phone_number', Value: phoneNumber }];
    // Goes along with the request so that the message with the code can be written in the user's
    // language.
    const metadata = { customMessagesUrl: this.service.getCustomMessagesUrl() };
    await this.reported(poolResult((done) => user.updateAttributes(changes, done, metadata)));
  }

  async resendCode(): Promise<void> {
    const user = this.signedIn();
    await this.reported(poolCall((callbacks) => user.getAttributeVerificationCode('phone_number', callbacks)));
  }

  async confirmPhoneNumber(code: string): Promise<void> {
    const user = this.signedIn();
    // These two error codes are replaced by texts of the page; other errors reach the caller
    // unchanged.
    await this.reported(
      poolCall((callbacks) => user.verifyAttribute('phone_number', code, callbacks)),
      { InvalidParameterException: 'clientMfaInvalidPhoneNumber', CodeMismatchException: 'clientMfaCodeMismatch' },
    );
  }

  /**
   * The order matters: a wrong code rejects in the first step, and the factor stays as it was. If
   * only remembering the device fails, the method rejects although the factor is already on.
   */
  async verifySmsMfa(code: string, shouldRemember: boolean): Promise<void> {
    await this.confirmPhoneNumber(code);
    await this.setSmsMfa(true);
    if (shouldRemember) await this.rememberDevice();
  }

  /**
   * Requests a new secret and overwrites the previous one. The client reports this success through
   * `associateSecretCode` instead of `onSuccess`, so the callbacks are mapped by hand.
   */
  async prepareSoftwareToken(): Promise<void> {
    const user = this.signedIn();
    this.secretCode = await this.reported(
      poolCall<string>(({ onSuccess, onFailure }) =>
        user.associateSoftwareToken({ associateSecretCode: onSuccess, onFailure }),
      ),
    );
  }

  /**
   * Only fetches the secret for the authenticator app. The factor is turned on later, by
   * `verifySoftwareTokenMfa`.
   */
  async enableSoftwareTokenMfa(): Promise<void> {
    await this.wait();
    await this.prepareSoftwareToken();
  }

  disableSoftwareTokenMfa(): Promise<void> {
    return this.setSoftwareTokenMfa(false);
  }

  /**
   * Has the secret only after `enableSoftwareTokenMfa` has resolved.
   */
  getSecretCode(): string {
    return this.secretCode;
  }

  getUserEmail(): string {
    return this.email;
  }

  async verifyToken(code: string): Promise<void> {
    const user = this.signedIn();
    // Both error codes lead to the same text, so a malformed code and a wrong one look alike to
    // the user.
    await this.reported(
      poolCall<CognitoUserSession>((callbacks) => user.verifySoftwareToken(code, 'TOTP device', callbacks)),
      { InvalidParameterException: 'clientMfaCodeMismatch', EnableSoftwareTokenMFAException: 'clientMfaCodeMismatch' },
    );
  }

  /**
   * Works like `verifySmsMfa`: the code must be accepted before the factor is turned on.
   */
  async verifySoftwareTokenMfa(code: string, shouldRemember: boolean): Promise<void> {
    await this.verifyToken(code);
    await this.setSoftwareTokenMfa(true);
    if (shouldRemember) await this.rememberDevice();
  }

  async setSoftwareTokenMfa(isOn: boolean): Promise<void> {
    const user = this.signedIn();
    const settings = { PreferredMfa: isOn, Enabled: isOn };
    // The first argument is for SMS, the second for the authenticator app; null leaves that factor
    // out of the request.
    await this.reported(poolResult((done) => user.setUserMfaPreference(null, settings, done)));
  }

  async setSmsMfa(isOn: boolean): Promise<void> {
    const user = this.signedIn();
    const settings = { PreferredMfa: isOn, Enabled: isOn };
    await this.reported(poolResult((done) => user.setUserMfaPreference(settings, null, done)));
  }

  async getMfaSetting(): Promise<Pick<UserData, 'PreferredMfaSetting' | 'UserMFASettingList'>> {
    const user = this.signedIn();
    // The client can answer from a stored copy. Bypassing it shows the settings as the pool has
    // them now.
    const data = await this.reported(poolResult<UserData>((done) => user.getUserData(done, { bypassCache: true })));
    return { PreferredMfaSetting: data.PreferredMfaSetting, UserMFASettingList: data.UserMFASettingList };
  }

  async rememberDevice(): Promise<void> {
    await this.service.rememberDevice(this.signedIn());
  }

  async fetchDevices(): Promise<{ Devices: { DeviceKey: string }[] }> {
    const user = this.signedIn();
    // null as the pagination token asks for the first page.
    return poolCall((callbacks) => user.listDevices(this.devicesAtOnce, null, callbacks));
  }

  async forgetDevice(deviceKey: string): Promise<string> {
    const user = this.signedIn();
    return poolCall((callbacks) => user.forgetSpecificDevice(deviceKey, callbacks));
  }

  /** Makes the user pool forget one page of remembered devices, so an account with more needs several calls. */
  async revokeDevices(): Promise<string[]> {
    const { Devices } = await this.fetchDevices();
    // The requests run in parallel. If one fails, the whole call rejects, but the others have been
    // sent and may still succeed. With 130 devices, three successful calls are needed: 60, 60 and
    // 10.
    return Promise.all(Devices.map(({ DeviceKey }) => this.forgetDevice(DeviceKey)));
  }

  /**
   * Guards the methods that need a user. They are async, so callers see this error as a rejected
   * promise.
   */
  private signedIn(): CognitoUser {
    if (!this.user) throw new Error('Nobody signed in to the user pool');
    return this.user;
  }

  private reported<Reply>(call: Promise<Reply>, texts?: Parameters<typeof reported>[2]): Promise<Reply> {
    // Here the plain name means the imported function, not this method, so there is no recursion.
    return reported(this.page, call, texts);
  }
}
