import type { SignInFeature } from '../feature';
import type { SignInServices } from '../services';
import { LoginViews } from '../views/login-views';
import type { LoginFormViewModel } from './login-form-view-model';
import { afterEssentialsView, beforeLoginView } from './views';

export const forms: SignInFeature = {
  views: [beforeLoginView, afterEssentialsView],
};

/** Shows the form that has to be filled in on the way to an account. `goOn` leads on from there. */
export async function askForForm({ navigation }: Pick<SignInServices, 'navigation'>, goOn: () => unknown) {
  const form = (await navigation.open(LoginViews.beforeLoginForm)) as LoginFormViewModel | undefined;
  if (form) form.goOn = goOn;
}
