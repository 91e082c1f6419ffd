export { type Environment, type PageConfiguration, shippedConfiguration } from './page-configuration';

import { type PageConfiguration, shippedConfiguration } from './page-configuration';

/** The page's configuration. Its members are globals of the page: sites, editions and deployments write them,
 *  so read them where they are needed and keep no copies. */
export const config = globalThis as unknown as PageConfiguration;

/** Gives every setting that the page has not set the value of the service's own edition. */
export function completeConfiguration(): void {
  for (const [name, value] of Object.entries(shippedConfiguration)) {
    const page = globalThis as Record<string, unknown>;
    page[name] ??= value;
  }
}
