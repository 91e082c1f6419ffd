import { config } from '../../config';

/** The user's own flags lie over those of the page. */
export const findFeatureFlag = (name: string, ofUser: Record<string, unknown> = {}): unknown =>
  ofUser[name] ?? config.featureFlags[name];
