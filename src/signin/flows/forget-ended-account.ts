import { forgetLastUser } from '../../shell/storage/forget-user';
import { stored } from '../../shell/storage/keys';
import { isTaken } from '../server/accounts';
import type { SignInServices } from '../services';
import type { SignInData } from '../user-data';

/** Call this if the service has no account for `email`. If the last user of this device had that address, their account
 *  was deleted on another device, so their data is removed here, too. Users who only signed out keep their data. */
export async function forgetEndedAccount(
  email: string,
  { privateKeys, visitor }: Pick<SignInServices, 'privateKeys' | 'visitor'>,
): Promise<void> {
  if (email !== visitor.lastEmail) return;
  privateKeys.clear();
  await forgetLastUser();
}

/** Removes the data of the last user when somebody else signs in, but only if that user's account no longer exists.
 *  Then its address is free again, or belongs to a new account. */
export async function forgetReplacedAccount(
  { id, loginInfo }: SignInData,
  { accounts, reports, visitor }: Pick<SignInServices, 'accounts' | 'reports' | 'visitor'>,
): Promise<void> {
  const email = visitor.lastEmail;
  if (!email || String(stored.vemo.read()?.id) === String(id)) return;
  try {
    const isReplaced = loginInfo?.realEmail?.trim().toLowerCase() === email;
    if (isReplaced || !isTaken(await accounts.checkAmazonAccount(email))) await forgetLastUser();
  } catch (error) {
    // Without an answer from the service, the last user's account may still exist. So their data is kept.
    reports.trackError(error);
  }
}
