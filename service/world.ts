import { randomBytes } from 'node:crypto';
import type { FamilyMember, RelatedProfile } from '../src/profile';
import type { PushPayload } from '../src/shell/notifications/payloads';
import { Traffic } from './control/traffic';
import { IdentityStore } from './identity/identity-store';

/** Record of any collection. */
export interface Entity {
  _id: string;
  dateCreated: string;
  dateUpdated: string;
  [field: string]: unknown;
}

/** Returns a new id of 24 hexadecimal digits. It begins with the time, so newer ids are greater. */
export const newId = (): string =>
  Math.floor(Date.now() / 1000)
    .toString(16)
    .padStart(8, '0') + randomBytes(8).toString('hex');

let lastChange = 0;

/** Returns the time for a change. This is the current time, or one millisecond after the previous change if that is
 *  later. */
export function changeTime(): string {
  lastChange = Math.max(Date.now(), lastChange + 1);
  return new Date(lastChange).toISOString();
}

/** Collections for which the service stores the time of the last change. The application caches only these
 *  collections. */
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

/** Person with health records: a patient or a family member. */
export class Person {
  /** time of the last change of each collection */
  readonly dates: Record<string, string>;
  /** contents of documents, by the file's id; a function creates the content when the file is first read */
  readonly files = new Map<string, Buffer | (() => Promise<Buffer>)>();
  /** relationship of a family member to the account holder */
  relationship?: FamilyMember['relationship'];
  private readonly collections: Record<string, Entity[]> = {};
  private readonly older = new Map<string, () => Entity[]>();

  constructor(readonly id = newId()) {
    const now = changeTime();
    this.dates = Object.fromEntries(DATED.map((key) => [key, now]));
  }

  /** Returns the stored records themselves, not a copy. */
  records(collection: string): Entity[] {
    this.collections[collection] ??= [];
    const records = this.collections[collection];
    const makeOlder = this.older.get(collection);
    if (makeOlder) {
      this.older.delete(collection);
      // A loop, because ten years of doses are too many arguments for a single `push`.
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

  /** Adds records that are older than all others. They are created only when somebody reads the collection. */
  addOlder(collection: string, make: () => Entity[]): void {
    this.older.set(collection, make);
  }

  /** Updates the time of a collection's last change, but never to an earlier time: that would hide a later change. */
  moveDate(key: string, time: string): void {
    const known = this.dates[key];
    if (!known || known < time) this.dates[key] = time;
  }
}

export type Listener = (payload: PushPayload) => void;

export type Provider = 'amazon' | 'google' | 'facebook' | 'apple' | 'nobrix' | 'anonymous';

/** Patient with their account, and everything else that the service knows of them. */
export class Patient extends Person {
  language = 'en';
  provider: Provider = 'amazon';
  /** id by which the sign-in provider knows the patient */
  subject = '';
  /** The profile was created for somebody who hasn't signed in yet. */
  isWaiting = false;
  /** The patient had no account before the last sign-in. */
  wasAnonymous = false;
  /** public key; the private one stays with the patient */
  publicKey?: string;
  /** password of a patient without an account */
  anonymousPass?: string;
  termsAccepted = true;
  sendNotifications = true;
  hasApplePass = false;
  /** time of the last export of all records, in milliseconds since 1970 */
  lastExport = 0;
  customData: Record<string, unknown> = {};
  /** time zone of the patient's browser; as long as it is unknown, that of this machine is used */
  timeZone?: string;
  /** family members inside the account, by their id */
  readonly family = new Map<string, Person>();
  /** relatives with an account of their own, or with an invitation to create one */
  relatives: RelatedProfile[] = [];
  /** phones and browsers that accept push notifications, by their token or address */
  readonly devices = new Map<string, object>();
  /** functions that send events to the patient's open pages and phones */
  readonly listeners = new Set<Listener>();
  readonly traffic = new Traffic();
  /** ids of the calls that a doctor joins as soon as the patient does */
  readonly awaitedCalls = new Set<string>();
  /** milliseconds until doctors reply; with 0, they never do */
  answerTime = 2500;

  constructor(public email = '') {
    super();
  }

  /** Adds a phone to the receivers of the patient's events if its token is registered for the patient. `phone` is
   *  undefined if the phone is switched off. */
  connect(token: string, phone?: Listener): void {
    if (phone && this.devices.has(token)) this.listeners.add(phone);
  }

  push(payload: PushPayload): void {
    for (const listen of this.listeners) listen(payload);
  }
}

/** Code that verifies an e-mail address. */
interface EmailCode {
  email: string;
  code: string;
  tries: number;
  otherCodeData: { isActivation?: boolean };
}

/** Everything that the service stores. It is kept in memory and lost at each restart. */
export class World {
  /** id that changes at each start of the service; every session token begins with this id */
  readonly id = newId();
  readonly patients = new Map<string, Patient>();
  /** signed-in patients, by session token */
  readonly sessions = new Map<string, Patient>();
  /** codes that verify an e-mail address; each key is such an address in lower case */
  readonly emailCodes = new Map<string, EmailCode>();
  /** invitations to a family, by the code in the mail's link */
  readonly invitations = new Map<string, { patient: Patient; email: string }>();
  /** patients who can sign in once through a partner's link, by the token in the link */
  readonly partnerLinks = new Map<string, { patient: Patient; securityKey: object }>();
  /** simulated phones that are switched on, by their push token */
  readonly phones = new Map<string, Listener>();
  /** accounts that sign in with e-mail address and password */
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

  /** Returns the data for the page that opens from a verification mail. */
  emailOfCode(code: string) {
    const sent = [...this.emailCodes.values()].find((entry) => entry.code === code);
    if (!sent) return;
    const { email, otherCodeData } = sent;
    return { email, code, isActivation: otherCodeData.isActivation ?? false, otherCodeData };
  }

  /** Returns the share with this id, and the person whose records it opens. Returns undefined if the share isn't
   *  `visible`. */
  shared(shareId: string): { share: Entity; person: Person } | undefined {
    for (const patient of this.patients.values()) {
      const share = patient.records('share').find(({ _id, visible }) => _id === shareId && visible);
      if (share) return { share, person: patient.family.get(String(share.childId)) ?? patient };
    }
  }

  /** Opens a session and returns its token. */
  signIn(patient: Patient): string {
    const token = this.id + randomBytes(24).toString('hex');
    this.sessions.set(token, patient);
    return token;
  }

  signOut(patient: Patient): void {
    for (const [token, owner] of this.sessions) if (owner === patient) this.sessions.delete(token);
  }
}
