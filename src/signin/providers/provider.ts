import type { ProviderToken } from '../../platform/identity/key-record-service';
import type { SignInServices } from '../services';
import type { SocialProviderName } from '../user-data';

export interface ProviderAnswer {
  token: ProviderToken;
  /** Some tell the name, and only at the first sign-in. */
  fullName?: { givenName?: string; familyName?: string };
  email?: string;
}

/** Proves who somebody is, and knows nothing of our accounts. */
export interface SignInProvider {
  readonly name: SocialProviderName;
  /** The first view waits for it. */
  init(): void | Promise<void>;
  /** Its button is on the screen, and the page has time: fetches what a press will need. A provider that takes presses
   *  only on a button of its own lays that one into `place`, over ours, and answers true. */
  prepare(place: HTMLElement): Promise<boolean>;
  /** Fails with a `SignInError`; its code says whether the user cancelled. */
  signIn(): Promise<ProviderAnswer>;
}

export type CreateProvider = (services: SignInServices) => SignInProvider;
