import type { SignInFeature } from '../feature';

export const main: SignInFeature = {
  views: [],
};
