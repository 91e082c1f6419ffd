export type { ClientConfiguration } from './client-configuration';
export type { Replacement } from './features-config';
export type { MenuItem } from './menu-config';
export { type Environment, type PageConfiguration, shippedConfiguration } from './page-configuration';

import { emptyClientConfiguration, testClientConfiguration } from './client-configuration';
import { featuresConfig } from './features-config';
import { type PageConfiguration, shippedConfiguration } from './page-configuration';

/** Global variables that a clinic's script can still change, so never keep a copy. */
export const config = globalThis as unknown as PageConfiguration;

const TABLET = 'Mozilla/5.0 (iPad; CPU OS 14_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148';

/** Returns the settings that the site has written into the page as JSON. The site can't set them by an inline script,
 *  because the page runs none. */
const writtenValues = (): object => JSON.parse(globalThis.document?.getElementById('values')?.textContent ?? '{}');

/** Gives a default value to each global variable that neither the site nor a clinic has set. */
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
  // Settings that a clinic's edition leaves out stay empty. With the service's own values, a clinic's page would link
  // to the wrong terms of use.
  config.clientConfig = isTestEdition
    ? testClientConfiguration
    : { ...emptyClientConfiguration, ...config.clientConfig };
  if (navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 2) config.vemoraUserAgent ??= TABLET;
}
