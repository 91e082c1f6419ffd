/*
 * Defines the activation view, whose screen is imported only when `screen` is called.
 */
import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';

export const activateAccountView = defineView({
  id: LoginViews.activateAccount,
  screen: () => import('./ActivateAccountScreen.vue'),
});
