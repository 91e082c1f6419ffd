import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { SignInData } from '../user-data';
import type { GoOn } from './login-service';

/** Has the visitor prove the account's e-mail address, and goes on with the sign-in. With `goOn` this ends only when they
 *  go back. */
export async function confirmAccount(
  { accountViews, navigation }: Pick<SignInServices, 'accountViews' | 'navigation'>,
  signIn: () => Promise<SignInData>,
  goOn?: GoOn,
): Promise<SignInData> {
  const entry = await accountViews.getConfirmationView();
  await entry.viewModel.sendCode();
  return new Promise((resolve, reject) => {
    entry.viewModel.bind('done', (done) => {
      done.until = signIn().then((userData) => () => (goOn ?? resolve)(userData));
    });
    entry.viewModel.bind('back', () => reject(new SignInError('mfa_login_cancel')));
    navigation.navigate(entry);
  });
}
