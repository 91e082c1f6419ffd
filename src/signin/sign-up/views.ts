import { defineView } from '../views/define-view';
import { LoginViews } from '../views/login-views';

export const signUpView = defineView({
  id: LoginViews.signUp,
  screen: () => import('./SignUpScreen.vue'),
});

export const passwordView = defineView({
  id: LoginViews.password,
  screen: () => import('./PasswordScreen.vue'),
});

export const emailVerificationView = defineView({
  id: LoginViews.emailVerification,
  screen: () => import('./EmailVerificationScreen.vue'),
});

/** View for clinics whose e-mails contain only a link, and no code to type in. */
export const emailVerificationLinkOnlyView = defineView({
  id: LoginViews.emailVerificationLinkOnly,
  screen: () => import('./EmailVerificationLinkOnlyScreen.vue'),
});
