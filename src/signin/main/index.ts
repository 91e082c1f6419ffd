/*
 * Registers the sign-in views. Only the main view is tied to a model here; `emailFoundView`
 * receives its model on navigation.
 */
import type { SignInFeature } from '../feature';
import { withOwnModel } from '../views/define-view';
import { LoginMainViewModel } from './login-main-view-model';
import { accountExistsView, emailFoundView, loginMainView } from './views';

export const main: SignInFeature = {
  views: [withOwnModel(loginMainView, 'loginMainModel', LoginMainViewModel), emailFoundView, accountExistsView],
};
