import { config } from '../../config';

/** Returns a feature flag. The user's own flags override those of the page. */
export const findFeatureFlag = (name: string, ofUser: Record<string, unknown> = {}): unknown =>
  ofUser[name] ?? config.featureFlags[name];
