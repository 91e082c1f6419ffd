import type { ChildRestService, RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';

/** All items that the patient takes for a condition, such as medicines. The server creates exactly one treatment with
 *  each condition. */
export interface Treatment {
  _id: string;
  conditionId: string;
  conditionName: string;
  conditionDateCreated: IsoDate;
  isActive: boolean;
  dateCreated: IsoDate;
  dateUpdated: IsoDate;
  dateCompleted?: IsoDate;
  items: TreatmentItem[];
}

export interface TreatmentItem {
  _id: string;
  name: string;
  /** false if the item isn't taken any more */
  isActive: boolean;
  /** 1 medicine, 2 medical aid, 3 therapy, 4 alternative medicine, 5 other */
  type: 1 | 2 | 3 | 4 | 5;
  /** date on which the item was prescribed */
  dateCreated: IsoDate;
  dateUpdated: IsoDate;
  dateCompleted?: IsoDate;
  /** Times of all doses. With a `recurrence`: the times from which it repeats, such as 5 May 8:00 and 5 May 20:00. */
  scheduledTimes?: IsoDate[];
  recurrence?: TreatmentRecurrence | NoRecurrence;
  symptoms?: { symptomId: string; symptomName?: string }[];
  /** The patient's answers about doses. Always send the whole list, because the service replaces the old one. */
  pastTimes?: TreatmentPastTime[];
}

export interface TreatmentRecurrence {
  /** 1 daily, 2 weekly */
  patternType: 1 | 2;
  /** for a daily recurrence: 1 means every `days` days, 2 means every day from Monday to Friday */
  dailyType: 1 | 2;
  days: number;
  /** The text that describes a weekly schedule says "every `weeks` weeks". The number has no other effect: the doses
   *  are due every week, whatever it is. */
  weeks: number;
  /** 1: ends after a number of doses (`endAfter`), 2: ends on a date (`endBy`) */
  rangeType: 1 | 2;
  /** Number of doses after which the schedule ends, counted separately for each time of day. For example, 10 with doses
   *  at 8:00 and 20:00 means 10 doses at 8:00 and 10 at 20:00, so 20 in all. */
  endAfter: number;
  endBy: IsoDate;
  /** days of the week; 0 is Sunday */
  weeklyDays: number[];
}

/** Value of `recurrence` for an item that is taken on single dates, or has no dates. */
export interface NoRecurrence {
  patternType?: 0;
  weeklyDays: [];
}

/** The patient's answer about one dose: taken or skipped. */
export interface TreatmentPastTime {
  isOnTime: true;
  /** true: skipped, false: taken */
  isSkipped: boolean;
  /** Planned time of the dose, exact to the millisecond. The dose is found by this instant, so never round or
   *  recalculate it. */
  assignedDate: IsoDate;
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    treatment: RestService<Treatment>;
    /** requests for the items in a treatment */
    treatmentItem: ChildRestService<TreatmentItem>;
  }
}
