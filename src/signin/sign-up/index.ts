import type { SignInFeature } from '../feature';

export const signUp: SignInFeature = {
  views: [],
};
