import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';

/** Sends a code to the visitor's e-mail address if one is wanted, and resolves with whether it was sent. If not, the
 *  account is created without a code, because a failed e-mail should keep nobody out. */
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
    reports.trackError(error);
    return false;
  }
}
