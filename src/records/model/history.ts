import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Severity } from './severity';

/** Event that the server adds to the patient's health history. */
export interface HistoryAction {
  /** conditions: 10 created, 20 renamed, 30 severity changed, 40 completed
   *  symptoms: 50 added, 60 renamed, 70 severity changed, 80 completed
   *  treatments: 90 created, 100 completed
   *  treatment items: 110 added, 120 taken, 130 skipped, 140 completed
   *  vital signs: 150 to 210, and 230
   *  lab results: 220 */
  type: number;
  date: IsoDate;
  /** fields that depend on the type */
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

/** Figures about how well one treatment item has worked for its condition. */
export interface TreatmentEfficiencyRow {
  conditionId: string;
  conditionName: string;
  isActive: boolean;
  /** start of the condition; `dateCompleted` is its end */
  dateStarted: IsoDate;
  dateCompleted?: IsoDate;
  treatmentItemName: string;
  efficiency: number;
  isDirect: boolean;
  /** length of the treatment in days, possibly with decimals */
  days: number;
  severityDelta: number;
  symptomNames: string[];
}

/** Older reading of a vital sign, which the service has moved from the profile to an archive. */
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
