import type { SignInFeature } from '../feature';

export const terms: SignInFeature = {
  views: [],
};
