import { AppleSignInProvider } from './apple';
import { FacebookSignInProvider } from './facebook';
import { GoogleSignInProvider } from './google';
import type { CreateProvider } from './provider';

/** Constructors of all providers. */
export const providers: CreateProvider[] = [
  (services) => new GoogleSignInProvider(services),
  (services) => new AppleSignInProvider(services),
  (services) => new FacebookSignInProvider(services),
];
