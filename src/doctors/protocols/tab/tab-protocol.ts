import type { PageConfiguration } from '../../../config';

/** A care protocol with a section of its own, as the deployment names it. */
export type TabProtocol = PageConfiguration['tabProtocols'][number];

/** "blood-pressure" has the section "bloodPressure": addresses are split at hyphens. */
export const sectionOfProtocol = (key: string): string =>
  key.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase());
