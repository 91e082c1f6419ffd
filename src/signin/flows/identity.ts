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

/** Loads the client of the hosted identity service. The client is large, so it is loaded only when the user begins to
 *  type, or when it is needed. */
export class Identity {
  #client?: Promise<Client>;
  #keyService?: SecurityKeyService;

  constructor(private readonly services: Needs) {}

  /** Resolves with the service for sign-ins and keys. After a failure, the next call tries again. */
  async load(): Promise<SecurityKeyService> {
    return (await this.#load()).keyService;
  }

  /** Resolves with the helper that changes second factors. There is one for the whole page. */
  async loadMfaHelper(): Promise<MfaHelper> {
    return (await this.#load()).mfaHelper;
  }

  /** Loads the client in advance. Errors are ignored, because the sign-in tries to load it again. */
  prepare(): void {
    this.#load().catch(() => undefined);
  }

  /** id of the user at the hosted identity service; empty until a sign-in has requested it */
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
