import { config } from '../../config';

/** Returns a feature flag. The user's own flags override the flags in the page's settings. */
export const findFeatureFlag = (name: string, ofUser: Record<string, unknown> = {}): unknown =>
  ofUser[name] ?? config.featureFlags[name];
