import type { ChildRestService, RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { ChangeHistory, Severity } from './severity';

export interface Condition extends ChangeHistory {
  _id: string;
  /** Empty if the patient doesn't know the name. The service stores special characters as references such as "&amp;",
   *  which `ConditionRecords` decodes. */
  name: string;
  /** False for a past condition. The application requests only the fields in `PAST_CONDITION_FIELDS` for it, so other
   *  fields, such as `severity`, can be missing. */
  isActive: boolean;
  severity: Severity;
  /** start date */
  dateCreated: IsoDate;
  /** time of the last change of the condition or of anything that it contains */
  dateUpdated: IsoDate;
  /** end date that the patient has chosen */
  dateCompleted?: IsoDate;
  /** A symptom that comes back is added as a new record, so several records can have the same name. */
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
    /** requests for the symptoms in a condition */
    symptom: ChildRestService<Symptom>;
    /** requests for the notes in a condition */
    note: ChildRestService<ConditionNote>;
  }
}
