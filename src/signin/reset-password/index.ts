/*
 * Gathers the two views of the password reset into one feature.
 */
import type { SignInFeature } from '../feature';
import { resetPasswordView, verificationView } from './views';

export const resetPassword: SignInFeature = {
  views: [resetPasswordView, verificationView],
};
