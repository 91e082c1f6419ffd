import { createHash, randomBytes } from 'node:crypto';
import { accountOf, identifiedBy } from '../accounts';
import { addDemoPatient } from '../demo/patient';
import type { Patient, World } from '../world';

export type OtherProvider = 'google' | 'apple' | 'facebook' | 'nobrix';

/** Those with a script of their own in the browser. */
export const otherProviders: OtherProvider[] = ['google', 'apple', 'facebook'];

/** How the provider knows the person with this address. */
const subjectOf = (provider: OtherProvider, email: string) =>
  createHash('sha256').update(`${provider} ${email}`).digest('hex').slice(0, 24);

/** What a provider's own pages would give this person. */
export function tokenOf(provider: OtherProvider, email: string): string {
  const claims = { sub: subjectOf(provider, email), email };
  return [{ alg: 'none' }, claims, 'local']
    .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.');
}

/** The patient signs in with this provider instead of a password, and gets new keys when they first do. */
export function moveToProvider(world: World, patient: Patient, provider: OtherProvider): void {
  world.identity.removeUser(patient.email);
  Object.assign(patient, { provider, subject: subjectOf(provider, patient.email), publicKey: undefined });
}

export const isMember = (world: World, provider: OtherProvider, email: string): boolean =>
  accountOf(world, identifiedBy(provider, tokenOf(provider, email))) !== undefined;

/** Address of somebody who has an account here, made when it is first needed. */
export function memberAddress(world: World, provider: OtherProvider, language: string): string {
  const email = `martha.jensen.${provider}@example.com`;
  if (!world.withEmail(email)) moveToProvider(world, addDemoPatient(world, language, email).patient, provider);
  return email;
}

export const newcomerAddress = (): string => `nora.lind.${randomBytes(3).toString('hex')}@example.com`;

/** "Nora Lind" of nora.lind.4f@example.com. */
export function nameOf(email: string): { firstName: string; lastName: string } {
  const [firstName = '', lastName = ''] = email
    .split('@', 1)[0]!
    .split('.')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1));
  return { firstName, lastName };
}
