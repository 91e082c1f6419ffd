import type { CodeRequired } from '../../platform/identity/password-sign-in';
import type { SuspendedUser } from '../../platform/identity/security-key-service';
import { storedHere } from '../stored-keys';
import type { MfaSetupRequest } from './setup-request';

/** Phones close the page while somebody reads a code or adds a key in another app. The browser tab keeps the step, and
 *  never a password. */
export interface KeptStep {
  date: number;
  email: string;
  user: SuspendedUser;
  /** The pool waits for a code. */
  required?: CodeRequired;
  /** The settings have asked for a change. */
  setup?: MfaSetupRequest;
  /** of the authenticator app that is being added */
  secretCode?: string;
  /** The number that is being added waits for its code. */
  phoneNumber?: string;
}

const LIFETIME = 10 * 60_000;

export const keepStep = (step: Omit<KeptStep, 'date'>): void =>
  storedHere.secondFactorStep.write({ ...step, date: Date.now() });

export const forgetStep = (): void => storedHere.secondFactorStep.remove();

export function readStep(): KeptStep | undefined {
  const step = storedHere.secondFactorStep.read();
  return step && step.date > Date.now() - LIFETIME ? step : undefined;
}
