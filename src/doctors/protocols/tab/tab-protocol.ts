import type { PageConfiguration } from '../../../config';

/** Care protocol with a section of its own, as defined by the deployment's configuration. */
export type TabProtocol = PageConfiguration['tabProtocols'][number];

/** Returns the name of a protocol's section, such as "bloodPressure" for "blood-pressure". It has no hyphen, because
 *  addresses are split at hyphens. */
export const sectionOfProtocol = (key: string): string =>
  key.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase());
