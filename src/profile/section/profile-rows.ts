import type { Services } from '../../shell/services';

/** Row on the profile's first screen that leads to another screen. */
export interface ProfileRow {
  /** name by which sites and scripts of clinics find the row */
  name: string;
  text: string;
  /** SVG path of the icon, 24 by 24 */
  icon: string;
  /** "family" for a row that belongs to the whole family, and is visible only to the account holder */
  group: 'person' | 'family';
  /** position in the group; the smallest number comes first */
  order: number;
  /** true if only the account holder has the row, although it is in the group "person" */
  isOfParent?: boolean;
  /** Returns whether the row is visible. A row without this function is always visible. */
  isShown?(): boolean;
  /** category of documents that the row opens; missing for a row that opens anything else */
  category?: string;
  open(): void;
}

declare module '../../shell/services' {
  interface Services {
    /** Each feature adds its own rows in its `register.ts`. */
    profileRows: ProfileRow[];
  }
}

export const rowsOf = ({ profileRows }: Pick<Services, 'profileRows'>, group: ProfileRow['group']): ProfileRow[] =>
  profileRows
    .filter((row) => row.group === group && (row.isShown?.() ?? true))
    .sort((one, other) => one.order - other.order);
