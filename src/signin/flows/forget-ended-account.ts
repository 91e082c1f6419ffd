import { forgetLastUser } from '../../shell/storage/forget-user';
import { stored } from '../../shell/storage/keys';
import { isTaken } from '../server/accounts';
import type { SignInServices } from '../services';
import type { SignInData } from '../user-data';

/** Removes the last user's data if `email` is theirs. Call this only if the service has no account for `email`. */
export async function forgetEndedAccount(
  email: string,
  { privateKeys, visitor }: Pick<SignInServices, 'privateKeys' | 'visitor'>,
): Promise<void> {
  if (email !== visitor.lastEmail) return;
  privateKeys.clear();
  await forgetLastUser();
}

/** Removes the last user's data when somebody else signs in, if the last user's account no longer exists. */
export async function forgetReplacedAccount(
  { id, loginInfo }: SignInData,
  { accounts, reports, visitor }: Pick<SignInServices, 'accounts' | 'reports' | 'visitor'>,
): Promise<void> {
  const email = visitor.lastEmail;
  if (!email || String(stored.vemo.read()?.id) === String(id)) return;
  try {
    // An e-mail address can have only one account. So if the new user's account has the last user's address, the last
    // user's account no longer exists.
    const isReplaced = loginInfo?.realEmail?.trim().toLowerCase() === email;
    if (isReplaced || !isTaken(await accounts.checkAmazonAccount(email))) await forgetLastUser();
  } catch (error) {
    // The service couldn't tell whether the last user's account still exists, so the data is kept.
    reports.trackError(error);
  }
}
