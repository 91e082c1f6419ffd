import type { Shapes } from '../http/shape';
import type { Entity, Person } from '../world';
import type { Fields } from './fields';
import type { KeepOldValues } from './history';

/** A record that is new, or has been changed. */
export interface Change {
  /** the first part of its path */
  service: string;
  /** the record that holds it, or itself */
  owner: Entity;
  record: Entity;
  /** A new record has none. */
  before?: Fields;
}

/** One kind of record that the application reads and writes over the same few requests. */
export interface Kind {
  /** first part of the path */
  name: string;
  /** Records inside a record: the list that holds them, by the first part of their own path. */
  children?: Record<string, string>;
  /** One list for the whole account, whichever member of the family is shown. */
  isOfAccount?: boolean;
  /** Requests carry the user's private key. */
  isSecured?: boolean;
  /** All that its records may hold, by the first part of their path. Requests that name something else are refused, and
   *  nothing else is stored. */
  fields: Record<string, Shapes>;
  /** fields that a new record can't do without, by the first part of its path */
  needed?: Record<string, string[]>;
  /** Records that follow from others, made anew each time. */
  derive?(person: Person): Fields[];
  /** values that a new record has when nothing else is said, by the first part of its path */
  defaults?: Record<string, Fields>;
  /** brings changes into the form in which they are kept, by the first part of their path */
  accept?: Record<string, (fields: Fields) => Fields>;
  keepOldValues?: KeepOldValues;
  /** which `dates` a change of this record moves */
  dates(record: Entity, isRemoved: boolean): string[];
  /** what else changes with the record, at the same time */
  changed?(person: Person, record: Entity, time: string): void;
  /** writes changes into the person's history, by the first part of their path */
  tell?: Record<string, (person: Person, change: Change) => void>;
  removed?(person: Person, record: Entity): void;
  /** what a search changes */
  searched?(patient: Person, filter: Fields): void;
  /** a reply that refuses the deletion */
  refuseDeletion?(record: Entity, person: Person): Fields | undefined;
}
