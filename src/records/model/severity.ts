import type { IsoDate } from '../../shell/requests/wire-types';

/** 1 very low, 2 low, 3 medium, 4 high, 5 very high */
export type Severity = 1 | 2 | 3 | 4 | 5;

/** Changes from the oldest on, each with the value that it replaced. The server writes them. */
export interface ChangeHistory {
  oldSeverities?: { oldValue: Severity; dateChanged: IsoDate }[];
  oldNames?: { oldValue: string; dateChanged: IsoDate }[];
}
