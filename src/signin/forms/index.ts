import type { SignInFeature } from '../feature';

export const forms: SignInFeature = {
  views: [],
};
