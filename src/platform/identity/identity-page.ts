import type { PageConfiguration } from '../../config';
import type { PrivateKeyStore } from '../private-key/private-key-store';
import type { UpgradeValues } from './anonymous-upgrade';

/** Parts of the page that the identity client needs. */
export interface IdentityPage {
  readonly config: Pick<PageConfiguration, 'vemoraEnvironment' | 'amazonCognitoConfig'>;
  readonly privateKeys: PrivateKeyStore;
  readonly stored: UpgradeValues;
  /** token of the user's session with our own server */
  sessionToken(): string | null;
  trackError(error: unknown): void;
}

/** Further parts that the identity client needs on a page where users sign in with a password. */
export interface SignInPage extends IdentityPage {
  /** Scheme and host of our own service. The hosted identity service fetches the texts of its e-mails and text messages
   *  from there. */
  readonly loginAppDomainUrl: string;
  readonly texts: Record<'_language' | 'clientMfaCodeMismatch' | 'clientMfaInvalidPhoneNumber', string>;
}
