import type { MfaHelper } from '../../platform/identity/mfa-helper';
import type { SecurityKeyService } from '../../platform/identity/security-key-service';

/** The client of the hosted identity service is heavy: it comes when somebody begins to type, or at the latest when it
 *  is needed. */
export interface Identity {
  /** Fails like a request without a connection; the next call tries again. */
  load(): Promise<SecurityKeyService>;
  /** Changes second factors; there is one for the page. */
  loadMfaHelper(): Promise<MfaHelper>;
  /** Begins to load it quietly. */
  prepare(): void;
}
