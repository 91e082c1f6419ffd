import type { Entity, Person } from '../world';
import type { Fields } from './fields';
import type { History } from './history';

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
  /** values that a new record has when nothing else is said, by the first part of its path */
  defaults?: Record<string, Fields>;
  /** brings changes into the form in which they are kept, by the first part of their path */
  accept?: Record<string, (fields: Fields) => Fields>;
  /** values whose former states are kept */
  histories?: History[];
  /** which `dates` a change of this record moves */
  dates(record: Entity, isRemoved: boolean): string[];
  /** what else changes with the record, at the same time */
  changed?(person: Person, record: Entity, time: string): void;
  removed?(person: Person, record: Entity): void;
  /** what a search changes */
  searched?(patient: Person, filter: Fields): void;
  /** a reply that refuses the deletion */
  refuseDeletion?(record: Entity): Fields | undefined;
}
