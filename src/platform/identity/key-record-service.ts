import type { Environment } from '../../config';
import { AnonymousDataMissingError, InvalidTokenError, MissingLoginTokenError } from '../private-key/private-key-error';
import type { UserPrivateData } from '../private-key/private-key-store';
import { STORED_UNDER } from '../private-key/stored-under';
import { expectUpgrade, finishUpgrade, isUpgradeExpected } from './anonymous-upgrade';
import { codeOf, OFFLINE } from './identity-error';
import type { IdentityPage } from './identity-page';
import { type Credentials, IdentityPool, type Logins } from './identity-pool';
import { chooseRecord, hasServerKey, type KeyUserData } from './key-choice';
import { KeyServer } from './key-server';
import { KeyTable } from './key-table';

/** Token from a sign-in provider, in one of two forms. */
export type ProviderToken = string | { accessToken: string };

interface Identity {
  id: string;
  credentials: Credentials;
}

const textOf = (token: ProviderToken): string => (typeof token === 'string' ? token : token.accessToken);

/** Prepares the record with the user's private key. The record is stored in the key table, a database on the internet,
 *  from which the user's other devices get it. A copy is stored on this device. */
export class KeyRecordService {
  readonly LOCAL_STORAGE_KEY = STORED_UNDER;
  readonly region: string;
  vemoraUrl = '';
  environment: Environment | '' = '';
  identityPoolId = '';
  dynamoDbTableName = '';
  userPoolConfig?: { UserPoolId: string; ClientId: string; TenantId: string };
  /** Id under which the key table stores the user's private key. It is set when a key is prepared, and read again when
   *  that key is stored. So never prepare two keys at the same time: both could be stored under the same id. */
  identityId?: string;
  /** identity that `expectUser` has requested in advance */
  private ahead?: { token: string; identity: Promise<Identity> };
  private pool!: IdentityPool;
  private table!: KeyTable;
  private server!: KeyServer;

  constructor(protected readonly page: IdentityPage) {
    this.region = page.config.amazonCognitoConfig.region;
  }

  /** Call this once, before anything else. `url`: scheme and host of the service. */
  init(url: string): void {
    const { vemoraEnvironment: environment, amazonCognitoConfig: settings } = this.page.config;
    const userPool = settings.userPools[environment];
    if (!userPool) throw new Error(`No user pool for "${environment}"`);
    this.vemoraUrl = url;
    this.environment = environment;
    this.identityPoolId = settings.identityPools[environment] ?? '';
    this.dynamoDbTableName = settings.dynamoDbTables[environment] ?? '';
    this.userPoolConfig = {
      UserPoolId: userPool.id,
      ClientId: userPool.appClientId,
      TenantId: userPool.tenantId ?? '',
    };
    this.pool = new IdentityPool(this.address('cognito-identity'), this.identityPoolId);
    this.table = new KeyTable(this.address('dynamodb'), this.region, this.dynamoDbTableName);
    this.server = new KeyServer(url, () => this.page.sessionToken());
  }

  /** True if an existing key may be overwritten, and so lost: only on a developer's machine. */
  private get mayReplace(): boolean {
    return this.environment === 'localhost';
  }

  getIdentityId(): string {
    return this.identityId ?? '';
  }

  /** Prefetches the identity and its credentials while the user's data is still loading. `getCredentials` then uses
   *  them. */
  expectUser(provider: string, token: ProviderToken): void {
    const identity = this.identify({ [this.providerName(provider)]: textOf(token) });
    // An error is ignored here, because `getCredentials` then repeats the requests and reports its own error.
    identity.catch(() => {});
    this.ahead = { token: textOf(token), identity };
  }

  async getCredentials(provider: string, token: ProviderToken): Promise<Credentials> {
    const name = this.providerName(provider);
    const text = textOf(token);
    const { ahead } = this;
    this.ahead = undefined;
    try {
      const known = ahead?.token === text ? await ahead.identity.catch(() => undefined) : undefined;
      const { id, credentials } = known ?? (await this.identify({ [name]: text }));
      this.identityId = id;
      return credentials;
    } catch (error) {
      this.page.trackError(`AMAZON ERROR (getCredentials): ${error}, loginProviderName: ${name}`);
      throw codeOf(error) === OFFLINE ? error : new InvalidTokenError();
    }
  }

  /** Resolves with credentials for this device's anonymous user. */
  async getAnonymousCredentials(): Promise<Credentials> {
    try {
      const { anonymousIdentityId } = this.page.stored;
      this.identityId = anonymousIdentityId.read() ?? (await this.pool.identity());
      anonymousIdentityId.write(this.identityId);
      return await this.pool.credentials(this.identityId);
    } catch (error) {
      this.page.trackError(`AMAZON ERROR (getCredentials): ${error}`);
      throw error;
    }
  }

  /** Prepares the private key after a sign-in. Resolves with undefined if the server has delivered the key. */
  async prepareSecurityKeyForUser(
    provider: string,
    token: ProviderToken | null | undefined,
    userData: KeyUserData,
  ): Promise<UserPrivateData | undefined> {
    const delivered = userData.loginInfo?.deliveredPrivateKey;
    if (delivered) {
      await this.page.privateKeys.write(delivered);
      return undefined;
    }
    const record = await this.prepare(userData, provider, token);
    if (this.page.config.amazonCognitoConfig.storePrivateKeyBackend) {
      // A failed backup is ignored: the key is already safe in the key table, and the next sign-in tries the backup
      // again.
      await this.server.backUp(provider, token, record).catch(() => {});
    }
    return record;
  }

  async prepareSecurityKeyForAnonymous(userData: KeyUserData): Promise<UserPrivateData> {
    return this.prepare(userData);
  }

  protected address(service: string): string {
    const own = this.page.config.amazonCognitoConfig.endpoint?.[this.environment as Environment];
    return own ? new URL(own, location.href).href : `https://${service}.${this.region}.amazonaws.com/`;
  }

  private async prepare(
    userData: KeyUserData,
    provider = '',
    token: ProviderToken | null = '',
  ): Promise<UserPrivateData> {
    const record = await this.findRecord(userData, provider, token);
    if (!hasServerKey(record, userData)) await this.server.savePublicKey(record.publicKey);
    return record;
  }

  private async findRecord(
    userData: KeyUserData,
    provider: string,
    token: ProviderToken | null,
  ): Promise<UserPrivateData> {
    const { privateKeys, stored } = this.page;
    const { loginInfo } = userData;
    if (loginInfo?.anonymousUpdated) expectUpgrade(stored, loginInfo);
    if (loginInfo && isUpgradeExpected(stored, loginInfo)) {
      if (!provider || !token) throw new MissingLoginTokenError();
      const moved = await this.upgrade(userData, provider, token);
      if (moved) return moved;
    }
    const kept = privateKeys.read(userData.id);
    if (kept?.privateKey) return kept;

    const credentials =
      provider && token ? await this.getCredentials(provider, token) : await this.getAnonymousCredentials();
    const identityId = this.getIdentityId();
    const found = await this.table.read(identityId, credentials);
    const record =
      chooseRecord(found, userData, identityId, this.mayReplace) ??
      (await this.save(await this.newRecord(userData), credentials));
    await privateKeys.write(record);
    return record;
  }

  /** Moves the anonymous user's key to the account. Resolves with undefined if the account belongs to another user. */
  private async upgrade(
    { id }: KeyUserData,
    provider: string,
    token: ProviderToken,
  ): Promise<UserPrivateData | undefined> {
    this.page.privateKeys.clear();
    const guest = await this.getAnonymousCredentials();
    const anonymous = await this.table.read(this.getIdentityId(), guest);
    if (!anonymous) throw new AnonymousDataMissingError();
    if (anonymous.vemoraUserId !== String(id)) {
      // The sign-in has led to another user, who must not get the anonymous user's key. So the upgrade is cancelled.
      this.page.stored.pendingAnonymousUpdate.remove();
      return undefined;
    }

    const credentials = await this.getCredentials(provider, token);
    const found = await this.table.read(this.getIdentityId(), credentials);
    const isMoved = found?.vemoraUserId === anonymous.vemoraUserId && found.privateKey === anonymous.privateKey;
    const record = isMoved ? found : await this.save(anonymous, credentials);
    finishUpgrade(this.page.stored);
    await this.page.privateKeys.write(record);
    return record;
  }

  private async newRecord({ id, newSecurityKey }: KeyUserData): Promise<Omit<UserPrivateData, 'id'>> {
    const { privateKey, publicKey } = newSecurityKey ?? (await this.server.newKeyPair());
    return { vemoraUserId: String(id), privateKey, publicKey };
  }

  /** Writes the record to the key table under the current identity. */
  private async save(record: Omit<UserPrivateData, 'id'>, credentials: Credentials): Promise<UserPrivateData> {
    const saved = { ...record, id: this.getIdentityId() };
    await this.table.write(saved, credentials, this.mayReplace);
    return saved;
  }

  private async identify(logins: Logins): Promise<Identity> {
    const id = await this.pool.identity(logins);
    return { id, credentials: await this.pool.credentials(id, logins) };
  }

  /** Returns the name that the identity pool uses for a sign-in provider. */
  private providerName(provider: string): string {
    const names: Record<string, string> = {
      google: 'accounts.google.com',
      apple: 'appleid.apple.com',
      facebook: 'graph.facebook.com',
      amazon: `cognito-idp.${this.region}.amazonaws.com/${this.userPoolConfig?.UserPoolId}`,
    };
    return names[provider] ?? provider;
  }
}
