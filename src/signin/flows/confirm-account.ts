import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import type { SignInData } from '../user-data';

/** Has the visitor prove the account's e-mail address, and goes on with the sign-in. */
export async function confirmAccount(
  { accountViews, navigation }: Pick<SignInServices, 'accountViews' | 'navigation'>,
  signIn: () => Promise<SignInData>,
): Promise<SignInData> {
  const entry = await accountViews.getConfirmationView();
  await entry.viewModel.sendCode();
  return new Promise((resolve, reject) => {
    entry.viewModel.bind('done', (done) => {
      done.until = signIn().then(resolve);
    });
    entry.viewModel.bind('back', () => reject(new SignInError('mfa_login_cancel')));
    navigation.navigate(entry);
  });
}
