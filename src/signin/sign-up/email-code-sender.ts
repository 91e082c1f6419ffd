import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';

/** Answers whether a code is on its way. Without one the account is made all the same: a mail that can't be sent should
 *  keep nobody out. */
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
