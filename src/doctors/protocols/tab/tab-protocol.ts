import type { PageConfiguration } from '../../../config';

/** Care protocol with a section of its own, as defined by the deployment's configuration. */
export type TabProtocol = PageConfiguration['tabProtocols'][number];

/** Returns "bloodPressure" for "blood-pressure", because an address with the hyphen would open a section "blood". */
export const sectionOfProtocol = (key: string): string =>
  key.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase());
