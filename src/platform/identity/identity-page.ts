import type { PageConfiguration } from '../../config';
import type { PrivateKeyStore } from '../private-key/private-key-store';
import type { UpgradeValues } from './anonymous-upgrade';

/** What the identity client needs of the page that it runs in. */
export interface IdentityPage {
  readonly config: Pick<PageConfiguration, 'vemoraEnvironment' | 'amazonCognitoConfig'>;
  readonly privateKeys: PrivateKeyStore;
  readonly stored: UpgradeValues;
  /** the user's session with our own server */
  sessionToken(): string | null;
  trackError(error: unknown): void;
}

/** What it needs where people sign in with a password. */
export interface SignInPage extends IdentityPage {
  /** where the user pool finds the texts of its messages: scheme and host */
  readonly loginAppDomainUrl: string;
  readonly texts: Record<'_language' | 'clientMfaCodeMismatch' | 'clientMfaInvalidPhoneNumber', string>;
}
