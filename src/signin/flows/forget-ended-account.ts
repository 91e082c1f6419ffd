import { forgetLastUser } from '../../shell/storage/forget-user';
import { stored } from '../../shell/storage/keys';
import type { SignInServices } from '../services';

/** The service knows no account with this address. If it was that of whoever signed in here last, it has ended on another
 *  device, and nothing of them stays on this one. Who only signed out finds everything again. */
export async function forgetEndedAccount(email: string, services: Pick<SignInServices, 'privateKeys'>): Promise<void> {
  const isTheirs = email === stored.registrationEmail.read()?.trim().toLowerCase();
  // An account with another way to sign in has no password either.
  if (!isTheirs || stored.provider.read() !== 'amazon') return;
  services.privateKeys.clear();
  await forgetLastUser();
}
