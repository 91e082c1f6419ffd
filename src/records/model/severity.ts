import type { IsoDate } from '../../shell/requests/wire-types';

/** 1 very low, 2 low, 3 medium, 4 high, 5 very high */
export type Severity = 1 | 2 | 3 | 4 | 5;

/** Earlier values of a record, written by the server. Each has the date on which it was replaced. The oldest one comes
 *  first. */
export interface ChangeHistory {
  oldSeverities?: { oldValue: Severity; dateChanged: IsoDate }[];
  oldNames?: { oldValue: string; dateChanged: IsoDate }[];
}
