import type { ProviderToken } from '../../platform/identity/key-record-service';
import type { ProviderName } from '../user-data';

/** Collects, over several screens, all that a new account needs; then registers it and signs in. */
export interface SignUpService {
  setEmail(email?: string): void;
  getEmail(): string;
  setSubId(subId: string): void;
  setPassword(password: string): void;
  setSocialLoginToken(token: ProviderToken | null, provider: ProviderName): void;
  setVerificationCode(code?: string): void;
  getVerificationCode(): string | undefined;
  /** adds to what was set before */
  setEssentials(data: object): void;
  updateSignatureData(data: object): void;
  updateAcceptedTermsList(list: object[]): void;
  /** Repeated after a failure, it registers nobody twice. Answers the access token when one was asked for. */
  signUpUser(options?: { requestAccessToken?: boolean }): Promise<string | undefined>;
  loginNewUser(): Promise<void>;
}

/** The account that is being made; each new e-mail and each provider begins another. */
export interface SignUp {
  readonly current: SignUpService;
  reset(): void;
}
