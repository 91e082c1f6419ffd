import { config } from '../../config';
import { texts } from '../../localization';
import type { MfaHelper } from '../../platform/identity/mfa-helper';
import type { SecurityKeyService } from '../../platform/identity/security-key-service';
import { stored } from '../../shell/storage/keys';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';

type Needs = Pick<SignInServices, 'privateKeys' | 'reports' | 'server'>;

interface Client {
  keyService: SecurityKeyService;
  mfaHelper: MfaHelper;
}

/** The client of the hosted identity service is heavy: it comes when somebody begins to type, or at the latest when it
 *  is needed. */
export class Identity {
  #client?: Promise<Client>;
  #keyService?: SecurityKeyService;

  constructor(private readonly services: Needs) {}

  /** The next call after a failure tries again. */
  async load(): Promise<SecurityKeyService> {
    return (await this.#load()).keyService;
  }

  /** Changes second factors; there is one for the page. */
  async loadMfaHelper(): Promise<MfaHelper> {
    return (await this.#load()).mfaHelper;
  }

  /** Begins to load it quietly. */
  prepare(): void {
    this.#load().catch(() => undefined);
  }

  /** the identity under which keys were last asked for */
  get id(): string {
    return this.#keyService?.getIdentityId() ?? '';
  }

  #load(): Promise<Client> {
    this.#client ??= this.#create().catch((error) => {
      this.#client = undefined;
      throw error;
    });
    return this.#client;
  }

  async #create(): Promise<Client> {
    const { privateKeys, reports, server } = this.services;
    const [keys, factors] = await Promise.all([
      import('../../platform/identity/security-key-service'),
      import('../../platform/identity/mfa-helper'),
    ]);
    const page = {
      config,
      privateKeys,
      stored,
      texts,
      loginAppDomainUrl: pageValues.loginAppDomainUrl,
      sessionToken: () => stored.sessionCookie.read() ?? null,
      trackError: (error: unknown) => reports.trackError(error),
    };
    const keyService = new keys.SecurityKeyService(page);
    keyService.init(server.url);
    this.#keyService = keyService;
    return { keyService, mfaHelper: new factors.MfaHelper(keyService, page) };
  }
}
