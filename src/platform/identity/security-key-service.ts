import type { SignInPage } from './identity-page';
import { KeyRecordService } from './key-record-service';
import { type CodeRequired, type MfaType, type PasswordOutcome, signIn } from './password-sign-in';
import { PoolStorage } from './pool-storage';
import { poolCall, poolResult, reported } from './user-pool-call';
import { CognitoUser, CognitoUserAttribute, CognitoUserPool, type CognitoUserSession } from './user-pool-client';

export type LoginResult = Exclude<PasswordOutcome, CodeRequired> | (CodeRequired & { cognitoUser: CognitoUser });

/** Signs people in to the user pool with e-mail and password, and prepares their private-key record. */
export class SecurityKeyService extends KeyRecordService {
  private readonly storage = new PoolStorage();
  private userPool!: CognitoUserPool;

  constructor(protected override readonly page: SignInPage) {
    super(page);
  }

  override init(url: string): void {
    super.init(url);
    const { UserPoolId, ClientId } = this.userPoolConfig!;
    const endpoint = this.address('cognito-idp');
    this.userPool = new CognitoUserPool({ UserPoolId, ClientId, endpoint, Storage: this.storage });
  }

  getUsername(email: string): string {
    const { TenantId } = this.userPoolConfig!;
    return TenantId ? `${TenantId}_${email}` : email;
  }

  getCognitoUser(email: string): CognitoUser {
    return new CognitoUser({ Username: this.getUsername(email), Pool: this.userPool, Storage: this.storage });
  }

  async loginCognitoUser(email: string, password: string): Promise<LoginResult> {
    await pause();
    const cognitoUser = this.getCognitoUser(email);
    const outcome = await signIn(cognitoUser, this.getUsername(email), password);
    return outcome.success ? outcome : { ...outcome, cognitoUser };
  }

  /** Completes a sign-in with the code of the second factor. Resolves with the ID token. */
  async checkLoginCode(cognitoUser: CognitoUser, code: string, mfaType: MfaType): Promise<string> {
    const call = poolCall<CognitoUserSession>((callbacks) => cognitoUser.sendMFACode(code, callbacks, mfaType));
    const session = await reported(this.page, call, { CodeMismatchException: 'clientMfaCodeMismatch' });
    return session.getIdToken().getJwtToken();
  }

  /** Makes the user pool remember this device, so that later sign-ins on it need no second factor. */
  async rememberDevice(cognitoUser: CognitoUser): Promise<void> {
    await poolCall((callbacks) => cognitoUser.setDeviceStatusRemembered(callbacks));
  }

  /** Sends a code for `confirmAccount` by e-mail. A new account can't be used before it is confirmed. */
  sendConfirmationCode(email: string): Promise<unknown> {
    return poolResult((done) => this.getCognitoUser(email).resendConfirmationCode(done, this.mailMetadata()));
  }

  async confirmAccount(email: string, code: string): Promise<void> {
    await poolResult((done) => this.getCognitoUser(email).confirmRegistration(code, false, done));
  }

  /** Sends a code for `resetPassword` by e-mail. */
  forgotPassword(email: string): Promise<unknown> {
    return poolCall((callbacks) => this.getCognitoUser(email).forgotPassword(callbacks, this.mailMetadata()));
  }

  async resetPassword(email: string, code: string, newPassword: string): Promise<void> {
    await poolCall((callbacks) => this.getCognitoUser(email).confirmPassword(code, newPassword, callbacks));
  }

  /** Returns the address from which the user pool fetches the texts of its messages, in the user's language. */
  getCustomMessagesUrl(): string {
    const { loginAppDomainUrl, texts } = this.page;
    return `${loginAppDomainUrl}/api/v1/getAmazonCustomMessages?lang=${texts._language}`;
  }

  private mailMetadata() {
    return { customMessagesUrl: this.getCustomMessagesUrl() };
  }

  async signUpCognitoUser(email: string, password: string): Promise<void> {
    const { TenantId } = this.userPoolConfig!;
    const attributes = [new CognitoUserAttribute({ Name: 'email', Value: email })];
    if (TenantId) attributes.push(new CognitoUserAttribute({ Name: 'custom:tenant_id', Value: TenantId }));
    await poolResult((done) => this.userPool.signUp(this.getUsername(email), password, attributes, [], done));
  }
}

/** Lets the page draw its loading indicator before the calculations for a password block the page. */
export const pause = () => new Promise<void>((resolve) => setTimeout(resolve, 100));
