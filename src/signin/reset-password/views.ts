/*
 * Describes two views by id, with Vue components that are imported when `screen` is called.
 */
import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';

export const resetPasswordView = defineView({
  id: LoginViews.resetPassword,
  screen: () => import('./ResetPasswordScreen.vue'),
});

export const verificationView = defineView({
  id: LoginViews.verification,
  screen: () => import('./VerificationScreen.vue'),
});
