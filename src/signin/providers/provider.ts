import type { ProviderToken } from '../../platform/identity/key-record-service';
import type { SignInServices } from '../services';
import type { SocialProviderName } from '../user-data';

export interface ProviderAnswer {
  token: ProviderToken;
  /** name of the user; only some providers send it, and only with the first sign-in */
  fullName?: { givenName?: string; familyName?: string };
  email?: string;
}

/** Adapter of one provider. It identifies the user, and doesn't deal with accounts of this service. */
export interface SignInProvider {
  readonly name: SocialProviderName;
  /** Initialises the provider. The first view waits for this. */
  init(): void | Promise<void>;
  /** Prepares the sign-in. Resolves with true if the provider has put its own button into `place`. */
  prepare(place: HTMLElement): Promise<boolean>;
  /** Resolves with the provider's token. If the user cancels, rejects with a `SignInError` whose code says so. */
  signIn(): Promise<ProviderAnswer>;
}

export type CreateProvider = (services: SignInServices) => SignInProvider;
