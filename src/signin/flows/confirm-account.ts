import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { SignInData } from '../user-data';
import type { GoOn } from './login-service';

/** Lets the visitor confirm the account's e-mail address by a code, then signs in. Resolves with the user data. If
 *  `goOn` is given, calls it with the user data instead, and resolves with undefined. */
export async function confirmAccount(
  { accountViews, navigation }: Pick<SignInServices, 'accountViews' | 'navigation'>,
  signIn: () => Promise<SignInData | undefined>,
  goOn?: GoOn,
): Promise<SignInData | undefined> {
  const entry = await accountViews.getConfirmationView();
  await entry.viewModel.sendCode();
  return new Promise((resolve, reject) => {
    entry.viewModel.bind('done', (done) => {
      done.until = signIn().then((userData) => {
        resolve(goOn ? undefined : userData);
        return () => userData && goOn?.(userData);
      });
    });
    entry.viewModel.bind('back', () => reject(new SignInError('mfa_login_cancel')));
    navigation.navigate(entry);
  });
}
