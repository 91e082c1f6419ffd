import type { SignInFeature } from '../feature';

export const welcomeBack: SignInFeature = {
  views: [],
};
