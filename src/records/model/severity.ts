import type { IsoDate } from '../../shell/requests/wire-types';

/** 1 very low, 2 low, 3 medium, 4 high, 5 very high */
export type Severity = 1 | 2 | 3 | 4 | 5;

/** Earlier severities and names of a record, written by the server. `dateChanged`: date on which the old value was
 *  replaced. The oldest value comes first. */
export interface ChangeHistory {
  oldSeverities?: { oldValue: Severity; dateChanged: IsoDate }[];
  oldNames?: { oldValue: string; dateChanged: IsoDate }[];
}
