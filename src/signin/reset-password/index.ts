import type { SignInFeature } from '../feature';

export const resetPassword: SignInFeature = {
  views: [],
};
