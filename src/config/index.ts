export type { ClientConfiguration } from './client-configuration';
export type { Replacement } from './features-config';
export type { MenuItem } from './menu-config';
export { type Environment, type PageConfiguration, shippedConfiguration } from './page-configuration';

import { emptyClientConfiguration, testClientConfiguration } from './client-configuration';
import { featuresConfig } from './features-config';
import { type PageConfiguration, shippedConfiguration } from './page-configuration';

/** The page's configuration. Its members are globals of the page: sites, editions and deployments write them,
 *  so read them where they are needed and keep no copies. */
export const config = globalThis as unknown as PageConfiguration;

const TABLET = 'Mozilla/5.0 (iPad; CPU OS 14_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148';

/** What the site knows of this visit, such as the share that its address names. The page runs no script that is written
 *  into it, so it is data. */
const writtenValues = (): object => JSON.parse(globalThis.document?.getElementById('values')?.textContent ?? '{}');

/** Gives every setting that the page has not set the value of the service's own edition. */
export function completeConfiguration(): void {
  Object.assign(globalThis, writtenValues());
  config.vemoraStartMode ??= new URLSearchParams(globalThis.location?.search).get('startMode') ?? '';
  for (const [name, value] of Object.entries(shippedConfiguration)) {
    const page = globalThis as Record<string, unknown>;
    page[name] ??= value;
  }
  const menuConfig = { ...featuresConfig.menuConfig, ...config.featuresConfig?.menuConfig };
  config.featuresConfig = { ...featuresConfig, ...config.featuresConfig, menuConfig };
  config.amazonCognitoConfig = { ...shippedConfiguration.amazonCognitoConfig, ...config.amazonCognitoConfig };
  const isTestEdition = config.vemoraEnvironment === 'localhost' && config.featuresConfig.testWhiteLabel;
  // What an edition leaves out stays empty: a link to somebody else's terms would be wrong.
  config.clientConfig = isTestEdition
    ? testClientConfiguration
    : { ...emptyClientConfiguration, ...config.clientConfig };
  if (navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 2) config.vemoraUserAgent ??= TABLET;
}
