import { createHash, randomBytes } from 'node:crypto';
import { accountOf, identifiedBy } from '../accounts';
import { addDemoPatient } from '../demo/patient';
import type { Patient, World } from '../world';

export type OtherProvider = 'google' | 'apple' | 'facebook' | 'nobrix';

/** Providers that have a script for browsers. */
export const otherProviders: OtherProvider[] = ['google', 'apple', 'facebook'];

/** Returns the id by which a provider knows the person with this address. */
const subjectOf = (provider: OtherProvider, email: string) =>
  createHash('sha256').update(`${provider} ${email}`).digest('hex').slice(0, 24);

/** Returns the token that the provider would issue for this person. */
export function tokenOf(provider: OtherProvider, email: string): string {
  const claims = { sub: subjectOf(provider, email), email };
  return [{ alg: 'none' }, claims, 'local']
    .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.');
}

/** Lets the patient sign in with a provider instead of a password. They get new keys at the first sign-in. */
export function moveToProvider(world: World, patient: Patient, provider: OtherProvider): void {
  world.identity.removeUser(patient.email);
  Object.assign(patient, { provider, subject: subjectOf(provider, patient.email), publicKey: undefined });
}

export const isMember = (world: World, provider: OtherProvider, email: string): boolean =>
  accountOf(world, identifiedBy(provider, tokenOf(provider, email))) !== undefined;

/** Returns the e-mail address of a demo patient who has an account here and signs in with this provider. Creates the
 *  account at the first call. */
export function memberAddress(world: World, provider: OtherProvider, language: string): string {
  const email = `martha.jensen.${provider}@example.com`;
  if (!world.withEmail(email)) moveToProvider(world, addDemoPatient(world, language, email).patient, provider);
  return email;
}

export const newcomerAddress = (): string => `nora.lind.${randomBytes(3).toString('hex')}@example.com`;

/** Derives a name from an e-mail address: Nora Lind from nora.lind.4f@example.com. */
export function nameOf(email: string): { firstName: string; lastName: string } {
  const [firstName = '', lastName = ''] = email
    .split('@', 1)[0]!
    .split('.')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1));
  return { firstName, lastName };
}
