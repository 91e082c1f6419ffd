import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';

/** Sends a code if the e-mail address has to be verified. Resolves with whether the code was sent. */
export async function sendCodeIfWanted(
  { accounts, reports, visitor }: SignInServices,
  isRequired: boolean,
): Promise<boolean> {
  if (!isRequired && !visitor.getFeatureFlag('emailVerification')) return false;
  try {
    await accounts.emailCodeVerification();
    storedHere.emailVerificationWaiting.write('true');
    return true;
  } catch (error) {
    // The user can register without a code, too.
    reports.trackError(error);
    return false;
  }
}
