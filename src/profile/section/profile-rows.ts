import type { Services } from '../../shell/services';

/** A way from the profile home to another screen. */
export interface ProfileRow {
  /** also the name that sites and editions know it by */
  name: string;
  text: string;
  /** path of a 24 by 24 icon */
  icon: string;
  /** what belongs to the person shown, or to the whole family: only the account holder has the latter */
  group: 'person' | 'family';
  /** among the rows of its group, smallest first */
  order: number;
  /** Only the account holder has it, though it belongs to a person. */
  isOfParent?: boolean;
  /** missing: always */
  isShown?(): boolean;
  /** one of several rows of documents */
  category?: string;
  open(): void;
}

declare module '../../shell/services' {
  interface Services {
    /** A feature adds its own in its `register.ts`. */
    profileRows: ProfileRow[];
  }
}

export const rowsOf = ({ profileRows }: Pick<Services, 'profileRows'>, group: ProfileRow['group']): ProfileRow[] =>
  profileRows
    .filter((row) => row.group === group && (row.isShown?.() ?? true))
    .sort((one, other) => one.order - other.order);
