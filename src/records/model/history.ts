import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Severity } from './severity';

/** Something that happened to a condition or a vital sign, written by the server.
 *  Conditions: 10 created, 20 renamed, 30 severity changed, 40 completed · symptoms: 50 added, 60 renamed, 70 severity
 *  changed, 80 completed · treatments: 90 created, 100 completed, 110 item added, 120 taken, 130 skipped, 140 completed ·
 *  150 to 210 and 230 vital signs · 220 lab result */
export interface HistoryAction {
  type: number;
  date: IsoDate;
  /** what the type needs */
  details: {
    conditionId?: string;
    conditionName?: string;
    conditionSeverity?: Severity;
    symptomName?: string;
    symptomSeverity?: Severity;
    oldName?: string;
    newName?: string;
    oldSeverity?: Severity;
    newSeverity?: Severity;
    treatmentItemName?: string;
    labResultName?: string;
  };
}

/** How well one treatment item worked for its condition. */
export interface TreatmentEfficiencyRow {
  conditionId: string;
  conditionName: string;
  isActive: boolean;
  /** of the condition, as `dateCompleted` */
  dateStarted: IsoDate;
  dateCompleted?: IsoDate;
  treatmentItemName: string;
  efficiency: number;
  isDirect: boolean;
  /** may have a fraction */
  days: number;
  severityDelta: number;
  symptomNames: string[];
}

/** A reading that no longer fits into the profile's histories. */
export interface VitalArchiveEntry {
  /** 1 weight, 2 temperature, 3 glucose, 4 pulse, 5 respiratory rate, 6 blood pressure */
  type: 1 | 2 | 3 | 4 | 5 | 6;
  date: IsoDate;
  details: { oldValue?: number; oldSystolic?: number; oldDiastolic?: number };
}

type ReadOnly<Item> = Pick<RestService<Item>, 'getOne' | 'getWhere' | 'getAll'>;

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    action: ReadOnly<HistoryAction>;
    treatmentEfficiency: ReadOnly<TreatmentEfficiencyRow>;
    vitalArchive: ReadOnly<VitalArchiveEntry>;
  }
}
