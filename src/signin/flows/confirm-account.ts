import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { SignInData } from '../user-data';
import type { GoOn } from './login-service';

/** Confirms the account's e-mail address by a code, then signs in. */
export async function confirmAccount(
  { accountViews, navigation }: Pick<SignInServices, 'accountViews' | 'navigation'>,
  signIn: () => Promise<SignInData | undefined>,
  /** receives the user data in place of the caller */
  goOn?: GoOn,
): Promise<SignInData | undefined> {
  const entry = await accountViews.getConfirmationView();
  await entry.viewModel.sendCode();
  return new Promise((resolve, reject) => {
    entry.viewModel.bind('done', (done) => {
      done.until = signIn().then((userData) => {
        resolve(goOn ? undefined : userData);
        // The form calls this function only if the patient hasn't gone back in the meantime.
        return () => userData && goOn?.(userData);
      });
    });
    entry.viewModel.bind('back', () => reject(new SignInError('mfa_login_cancel')));
    navigation.navigate(entry);
  });
}
