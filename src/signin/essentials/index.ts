import type { SignInFeature } from '../feature';

export const essentials: SignInFeature = {
  views: [],
};
