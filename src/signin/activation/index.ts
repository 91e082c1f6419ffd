import type { SignInFeature } from '../feature';

export const activation: SignInFeature = {
  views: [],
};
