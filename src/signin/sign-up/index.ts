/*
 * Joins the four views of the sign-up into one feature; only `signUpView` is paired with a model
 * here, `EmailForm` as `signUpModel`.
 */
import type { SignInFeature } from '../feature';
import { EmailForm } from '../main/email-form';
import { withOwnModel } from '../views/define-view';
import { emailVerificationLinkOnlyView, emailVerificationView, passwordView, signUpView } from './views';

export const signUp: SignInFeature = {
  views: [
    withOwnModel(signUpView, 'signUpModel', EmailForm),
    passwordView,
    emailVerificationView,
    emailVerificationLinkOnlyView,
  ],
};
