import { withLoader } from '../page/with-loader';
import type { SignInServices } from '../services';
import type { PasswordStep } from '../sign-up/account-views';
import type { ViewEntry } from '../views/define-view';

/** Creates the view for choosing a password. In a usual registration, a form for the profile follows. Here
 *  `setShouldGoToMain(false)` leaves this form out, because the clinic has already prepared the profile. */
export async function createPasswordStep(services: SignInServices): Promise<ViewEntry<PasswordStep>> {
  const entry = await services.accountViews.getNewEmailAccountView();
  entry.viewModel.setShouldGoToMain(false);
  entry.viewModel.bind('done', (done) => {
    done.until = activateAccount(services);
  });
  return entry;
}

/** Creates the view for the code that was sent by e-mail. The view for the password follows it. */
export async function createCodeStep(services: SignInServices): Promise<ViewEntry> {
  const entry = await services.accountViews.getEmailVerificationView(true);
  entry.viewModel.bind('done', (done) => {
    done.until = createPasswordStep(services).then((next) => services.navigation.navigate(next));
  });
  return entry;
}

async function activateAccount({ app, handOver, signUp }: SignInServices): Promise<void> {
  await withLoader(app, () => signUp.current.signUpUser());
  await handOver.redirectToHome();
}
