import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';

/** Sends a code to the visitor's e-mail address if the address has to be verified. Resolves with true if the code was
 *  sent. If it couldn't be sent, the account is created without a code, so that everybody can register. */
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
