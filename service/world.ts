import { IdentityStore } from './identity/identity-store';

/** A record of any collection. */
export interface Entity {
  _id: string;
  dateCreated: string;
  dateUpdated: string;
  [field: string]: unknown;
}

/** One patient with everything that the service knows of them. */
export interface Patient {
  id: string;
  email: string;
  language: string;
  /** tokens of the open sessions */
  sessions: Set<string>;
  /** time of the last change of each collection */
  dates: Record<string, string>;
  customData: Record<string, unknown>;
  collections: Record<string, Entity[]>;
}

/** All that the service remembers: it lives in memory and is new at each start. */
export class World {
  readonly patients = new Map<string, Patient>();
  /** accounts that sign in by e-mail and password */
  readonly identity = new IdentityStore();
}
