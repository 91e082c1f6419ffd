import type { SignInFeature } from '../feature';
import { withOwnModel } from '../views/define-view';
import { SignUpViewModel } from './sign-up-view-model';
import { emailVerificationLinkOnlyView, emailVerificationView, passwordView, signUpView } from './views';

export const signUp: SignInFeature = {
  views: [
    withOwnModel(signUpView, 'signUpModel', SignUpViewModel),
    passwordView,
    emailVerificationView,
    emailVerificationLinkOnlyView,
  ],
};
