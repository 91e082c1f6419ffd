import type { SignInFeature } from '../feature';
import type { CodeSteps } from './code-step';

export const secondFactor: SignInFeature = {
  views: [],
};

/** The views that ask for a login code; loaded when one is needed. */
export const loadCodeSteps = async (): Promise<CodeSteps> => {
  throw new Error('There is no view for login codes yet');
};
