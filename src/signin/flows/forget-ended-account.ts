import { forgetLastUser } from '../../shell/storage/forget-user';
import { stored } from '../../shell/storage/keys';
import { isTaken } from '../server/accounts';
import type { SignInServices } from '../services';
import type { SignInData } from '../user-data';

/** The service knows no account with this address. If it was that of whoever signed in here last, it has ended on another
 *  device, and nothing of them stays on this one. Who only signed out finds everything again. */
export async function forgetEndedAccount(
  email: string,
  { privateKeys, visitor }: Pick<SignInServices, 'privateKeys' | 'visitor'>,
): Promise<void> {
  if (email !== visitor.lastEmail) return;
  privateKeys.clear();
  await forgetLastUser();
}

/** Somebody else signs in here than the last time. If the last account has ended on another device, its address is free
 *  again, or has a new account, and nobody will ever come back for its records. */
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
    // Nobody knows: they may come back.
    reports.trackError(error);
  }
}
