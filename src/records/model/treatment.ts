import type { ChildRestService, RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';

/** Each condition has exactly one, made by the server together with it. */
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
  /** false: no longer taken */
  isActive: boolean;
  /** 1 medicine, 2 medical aid, 3 therapy, 4 alternative medicine, 5 other */
  type: 1 | 2 | 3 | 4 | 5;
  /** date prescribed */
  dateCreated: IsoDate;
  dateUpdated: IsoDate;
  dateCompleted?: IsoDate;
  /** Without a recurrence each is one intake; with one, each is a time of day on the first day. */
  scheduledTimes?: IsoDate[];
  recurrence?: TreatmentRecurrence | NoRecurrence;
  symptoms?: { symptomId: string; symptomName?: string }[];
  /** Always sent whole. It only grows, but for what was skipped ahead: that goes with its hour. */
  pastTimes?: TreatmentPastTime[];
}

export interface TreatmentRecurrence {
  /** 1 daily, 2 weekly */
  patternType: 1 | 2;
  /** of a daily one: 1 every `days` days, 2 from Monday to Friday */
  dailyType: 1 | 2;
  days: number;
  /** Only the text tells it; the occurrences come every week. */
  weeks: number;
  /** 1 ends after `endAfter` occurrences of each time of day, 2 ends by `endBy` */
  rangeType: 1 | 2;
  endAfter: number;
  endBy: IsoDate;
  /** 0 is Sunday */
  weeklyDays: number[];
}

/** How an item without a recurrence is stored. */
export interface NoRecurrence {
  patternType?: 0;
  weeklyDays: [];
}

/** The answer to one occurrence. */
export interface TreatmentPastTime {
  isOnTime: true;
  /** false: taken */
  isSkipped: boolean;
  /** The occurrence, exact to the millisecond: it is found again by this instant, so never round or rebuild it. */
  assignedDate: IsoDate;
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    treatment: RestService<Treatment>;
    /** child of `treatment` */
    treatmentItem: ChildRestService<TreatmentItem>;
  }
}
