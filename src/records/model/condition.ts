import type { ChildRestService, RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { ChangeHistory, Severity } from './severity';

export interface Condition extends ChangeHistory {
  _id: string;
  /** Empty: unknown condition. May hold character references such as "&amp;", but never markup. */
  name: string;
  /** false: a past condition, of which only `PAST_CONDITION_FIELDS` are read */
  isActive: boolean;
  severity: Severity;
  /** start date */
  dateCreated: IsoDate;
  /** last change of the condition or of anything in it */
  dateUpdated: IsoDate;
  /** the end that the patient chose */
  dateCompleted?: IsoDate;
  /** A symptom that came back is there once for each time. */
  symptoms: Symptom[];
  notes?: ConditionNote[];
}

export interface Symptom extends ChangeHistory {
  _id: string;
  name: string;
  isActive: boolean;
  severity: Severity;
  dateCreated: IsoDate;
  dateUpdated: IsoDate;
  dateCompleted?: IsoDate;
}

export interface ConditionNote {
  _id: string;
  text: string;
  type: 1;
  dateCreated: IsoDate;
  dateUpdated: IsoDate;
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    condition: RestService<Condition>;
    /** child of `condition` */
    symptom: ChildRestService<Symptom>;
    /** child of `condition` */
    note: ChildRestService<ConditionNote>;
  }
}
