import type { Shapes } from '../http/shape';
import type { Entity, Person } from '../world';
import type { Fields } from './fields';
import type { KeepOldValues } from './history';

/** Record that was added or changed. */
export interface Change {
  /** kind of the record, as it is named in the path of a request, such as "symptom" */
  service: string;
  /** record that contains the changed one, or the changed record itself */
  owner: Entity;
  record: Entity;
  /** fields before the change; missing for a new record */
  before?: Fields;
}

/** Kind of record, such as an illness. */
export interface Kind {
  /** name in the path of a request, such as "condition" */
  name: string;
  /** Fields that contain lists of other records. The key is the name of such a record in request paths, and the value is
   *  the field: `{ symptom: 'symptoms' }`. */
  children?: Record<string, string>;
  /** The account has a single list of these records, not one for each family member. */
  isOfAccount?: boolean;
  /** Requests must contain the user's private key. */
  isSecured?: boolean;
  /** all fields that a record can have, by record name (`{ symptom: {…} }`); other fields are refused */
  fields: Record<string, Shapes>;
  /** fields that a new record must have, by record name */
  needed?: Record<string, string[]>;
  /** Returns records that aren't stored, but computed from others for each request. */
  derive?(person: Person): Fields[];
  /** default values of a new record, by record name */
  defaults?: Record<string, Fields>;
  /** functions that convert changes into the form in which they are stored, by record name */
  accept?: Record<string, (fields: Fields) => Fields>;
  keepOldValues?: KeepOldValues;
  /** A person's `dates` has the time of the last change for each kind of data. Returns the keys of the entries that
   *  must be updated when this record was changed or removed. */
  dates(record: Entity, isRemoved: boolean): string[];
  /** Updates other data after a change of this record. `time` is the time of the change. */
  changed?(person: Person, record: Entity, time: string): void;
  /** Functions that write a change into the person's history, one for each kind of record whose changes appear there.
   *  The function is chosen by the change's field `service`, which contains the name of that kind. */
  tell?: Record<string, (person: Person, change: Change) => void>;
  removed?(person: Person, record: Entity): void;
  /** Called when the application requests the records that match `filter`. Makes the changes that follow from such a
   *  request: for example, it marks messages as read when they are requested. */
  searched?(patient: Person, filter: Fields): void;
  /** Returns a reply that refuses the deletion, or `undefined` to allow it. */
  refuseDeletion?(record: Entity, person: Person): Fields | undefined;
}
