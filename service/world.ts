import { randomBytes } from 'node:crypto';
import type { FamilyMember, RelatedProfile } from '../src/profile';
import type { PushPayload } from '../src/shell/notifications/payloads';
import { Traffic } from './control/traffic';
import { IdentityStore } from './identity/identity-store';

/** A record of any collection. */
export interface Entity {
  _id: string;
  dateCreated: string;
  dateUpdated: string;
  [field: string]: unknown;
}

/** 24 hexadecimal digits that grow with time. */
export const newId = (): string =>
  Math.floor(Date.now() / 1000)
    .toString(16)
    .padStart(8, '0') + randomBytes(8).toString('hex');

let lastChange = 0;

/** The time of a change: now, but later than that of every change before. */
export function changeTime(): string {
  lastChange = Math.max(Date.now(), lastChange + 1);
  return new Date(lastChange).toISOString();
}

/** Collections whose last change the application is told. One without a date would never stay in its cache. */
const DATED = [
  'activeConditions',
  'activeTreatments',
  'allConditions',
  'allProtocols',
  'images',
  'installedProtocols',
  'oldConditions',
  'oldTreatments',
  'profile',
  'serverProtocols',
  'shares',
  'sharesLastItem',
  'vemoraDoctorsData',
];

/** Somebody whose health is recorded: a patient, or a member of the family. */
export class Person {
  /** time of the last change of each collection */
  readonly dates: Record<string, string>;
  /** contents of documents, by the id of the file; some are drawn when they are first read */
  readonly files = new Map<string, Buffer | (() => Promise<Buffer>)>();
  /** what a member of the family is to whom the account belongs to */
  relationship?: FamilyMember['relationship'];
  private readonly collections: Record<string, Entity[]> = {};
  private readonly older = new Map<string, () => Entity[]>();

  constructor(readonly id = newId()) {
    const now = changeTime();
    this.dates = Object.fromEntries(DATED.map((key) => [key, now]));
  }

  /** The records themselves, not a copy. */
  records(collection: string): Entity[] {
    this.collections[collection] ??= [];
    const records = this.collections[collection];
    const makeOlder = this.older.get(collection);
    if (makeOlder) {
      this.older.delete(collection);
      // Ten years of doses are more than a call takes arguments.
      const all = [...makeOlder(), ...records];
      records.length = 0;
      for (const record of all) records.push(record);
    }
    return records;
  }

  async readFile(id: string): Promise<Buffer | undefined> {
    const file = this.files.get(id);
    if (typeof file !== 'function') return file;
    const drawn = file();
    this.files.set(id, () => drawn);
    return drawn;
  }

  /** Records from before all others, made only when somebody reads the collection. */
  addOlder(collection: string, make: () => Entity[]): void {
    this.older.set(collection, make);
  }

  /** Dates only grow: a late change doesn't hide one that came before it. */
  moveDate(key: string, time: string): void {
    const known = this.dates[key];
    if (!known || known < time) this.dates[key] = time;
  }
}

export type Listener = (payload: PushPayload) => void;

export type Provider = 'amazon' | 'google' | 'facebook' | 'apple' | 'nobrix' | 'anonymous';

/** Somebody who signs in, with everything that the service knows of them. */
export class Patient extends Person {
  language = 'en';
  provider: Provider = 'amazon';
  /** how the provider knows them */
  subject = '';
  /** The profile was made for somebody who hasn't signed in yet. */
  isWaiting = false;
  /** They have had an account only since the last sign-in. */
  wasAnonymous = false;
  /** Its private half stays with the patient. */
  publicKey?: string;
  /** password of a patient without an account */
  anonymousPass?: string;
  termsAccepted = true;
  sendNotifications = true;
  hasApplePass = false;
  /** time (ms) of the last export of all records */
  lastExport = 0;
  customData: Record<string, unknown> = {};
  /** where their browser is; before it has told that, this machine's counts */
  timeZone?: string;
  /** people inside the account, by their id */
  readonly family = new Map<string, Person>();
  /** relatives with an account of their own, or an invitation to one */
  relatives: RelatedProfile[] = [];
  /** phones and browsers that take notifications, by their token or address */
  readonly devices = new Map<string, object>();
  /** pages that listen to the patient's events */
  readonly listeners = new Set<Listener>();
  readonly traffic = new Traffic();
  /** calls to which the doctor comes as soon as the patient does */
  readonly awaitedCalls = new Set<string>();
  /** milliseconds until doctors answer; 0: they don't */
  answerTime = 2500;

  constructor(public email = '') {
    super();
  }

  /** What comes for the patient also reaches this phone, which is on. */
  connect(token: string, phone?: Listener): void {
    if (phone && this.devices.has(token)) this.listeners.add(phone);
  }

  push(payload: PushPayload): void {
    for (const listen of this.listeners) listen(payload);
  }
}

/** A code that proves an e-mail address. */
interface EmailCode {
  email: string;
  code: string;
  tries: number;
  otherCodeData: { isActivation?: boolean };
}

/** All that the service remembers: it lives in memory and is new at each start. */
export class World {
  /** Sessions begin with it. */
  readonly id = newId();
  readonly patients = new Map<string, Patient>();
  /** patients by the token of an open session */
  readonly sessions = new Map<string, Patient>();
  /** by address, in lower case */
  readonly emailCodes = new Map<string, EmailCode>();
  /** invitations to a family, by the code in the link of the mail */
  readonly invitations = new Map<string, { patient: Patient; email: string }>();
  /** who signs in with the token of a partner's link */
  readonly partnerLinks = new Map<string, { patient: Patient; securityKey: object }>();
  /** phones that are on, by their push token */
  readonly phones = new Map<string, Listener>();
  /** accounts that sign in by e-mail and password */
  readonly identity = new IdentityStore();

  add(patient: Patient): Patient {
    this.patients.set(patient.id, patient);
    return patient;
  }

  remove(patient: Patient): void {
    this.signOut(patient);
    if (patient.email) this.identity.removeUser(patient.email);
    this.patients.delete(patient.id);
  }

  withEmail(email: string): Patient | undefined {
    const address = email.trim().toLowerCase();
    return [...this.patients.values()].find((patient) => patient.email !== '' && patient.email === address);
  }

  /** What the page behind the link of a mail needs. */
  emailOfCode(code: string) {
    const sent = [...this.emailCodes.values()].find((entry) => entry.code === code);
    if (!sent) return;
    const { email, otherCodeData } = sent;
    return { email, code, isActivation: otherCodeData.isActivation ?? false, otherCodeData };
  }

  /** The records that the link of a share opens. */
  shared(shareId: string): { share: Entity; person: Person } | undefined {
    for (const patient of this.patients.values()) {
      const share = patient.records('share').find(({ _id, visible }) => _id === shareId && visible);
      if (share) return { share, person: patient.family.get(String(share.childId)) ?? patient };
    }
  }

  /** Answers the token of a new session. */
  signIn(patient: Patient): string {
    const token = this.id + randomBytes(24).toString('hex');
    this.sessions.set(token, patient);
    return token;
  }

  signOut(patient: Patient): void {
    for (const [token, owner] of this.sessions) if (owner === patient) this.sessions.delete(token);
  }
}
