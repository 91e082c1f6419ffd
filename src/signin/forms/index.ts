import type { SignInFeature } from '../feature';
import type { SignInServices } from '../services';
import { LoginViews } from '../views/login-views';
import type { LoginFormViewModel } from './login-form-view-model';
import { afterEssentialsView, beforeLoginView } from './views';

export const forms: SignInFeature = {
  views: [beforeLoginView, afterEssentialsView],
};

/** Opens the form that a person has to fill in before they get an account. After the form, `goOn` is called to open the
 *  next view. */
export async function askForForm({ navigation }: Pick<SignInServices, 'navigation'>, goOn: () => unknown) {
  const form = (await navigation.open(LoginViews.beforeLoginForm)) as LoginFormViewModel | undefined;
  if (form) form.goOn = goOn;
}
