/** A care protocol with a section of its own, as the deployment names it. */
export interface TabProtocol {
  key: string;
  /** in several languages */
  name: string;
  /** path of a 24 by 24 icon */
  icon: string;
}

/** "blood-pressure" has the section "bloodPressure": addresses are split at hyphens. */
export const sectionOfProtocol = (key: string): string =>
  key.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase());
