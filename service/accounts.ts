import { systemPropertyTags } from './demo/property-tags';
import { collection } from './entities/kinds';
import type { Patient, Provider, World } from './world';

/** The service's settings for a new user. */
export const newSettings = () => ({
  isReadOnly: false,
  mfaEnabled: true,
  userHasDevice: false,
  sendToPharmacyEnabled: true,
  protocolsEnabled: true,
  consultationEndTime: 3 * 86_400_000,
  // The booking platform is offered on the first page of the search.
  calendarVisible: true,
  calendarCountry: 'bg',
  systemPropertyTags,
});

/** Who stands behind the token of a sign-in. */
export interface Identified {
  provider: Provider;
  /** lower case; some providers keep it to themselves */
  email: string;
  /** how the provider knows the person */
  subject: string;
}

/** Tokens of other providers are texts; Facebook's come inside a record. */
export type ProviderToken = string | { accessToken: string };

function claimsOf(token: string): { sub?: string; email?: string } {
  try {
    return JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString());
  } catch {
    // Not all tokens say whose they are.
    return {};
  }
}

/** Other providers' tokens are taken at their word: their signatures can't be checked without a connection. */
export function identifiedBy(provider: Provider, token: ProviderToken): Identified {
  const text = typeof token === 'string' ? token : token.accessToken;
  const { sub = text, email = '' } = claimsOf(text);
  return { provider, subject: sub, email: email.toLowerCase() };
}

/** What a person fills in about themselves: the fields of the profile, and some that aren't. */
export interface Essentials {
  firstName?: string;
  lastName?: string;
  fullName?: object;
  birthDate?: { day: number; month: number; year: number } | null;
  personalEmail?: string;
  patientPhone?: { code: string; phoneNumber: string } | null;
  sex?: number;
  coreSharedProfile?: object;
  acceptedTermsList?: object[];
}

const FIELDS = ['firstName', 'lastName', 'fullName', 'birthDate', 'personalEmail', 'sex'] as const;

/** Mails for unread messages begin as soon as there is an address. */
const mailsTo = (email: string) => ({ notifyByEmail: email !== '', notificationEmail: email });

/** What a record of the profile has before anybody has filled it in. */
export const emptyProfile = ({ id, email, language }: Patient) => ({
  userId: id,
  language,
  allergies: [],
  eyeColor: '',
  hairColor: '',
  bloodType: null,
  rhesusFactor: null,
  weight: null,
  height: null,
  bloodPressure: {},
  familyMembers: [],
  labResults: [],
  ordavio: [],
  ...mailsTo(email),
  ordavioNotifications: {
    email_confirm: true,
    email_remind: true,
    sms_remind: false,
    email_review: false,
    synced: true,
  },
  mfaSettings: { softwareTokenMfa: false, smsMfa: false, phoneNumber: '', hasRememberedDevices: false },
});

export function saveEssentials(patient: Patient, essentials: Essentials): void {
  // Whoever activates a profile with a password sees no form, and is asked later.
  if (essentials.acceptedTermsList) patient.termsAccepted = true;
  const fields: Record<string, unknown> = {};
  for (const name of FIELDS) if (essentials[name] !== undefined) fields[name] = essentials[name];
  if (essentials.birthDate) fields.birthYear = essentials.birthDate.year;
  // Profiles keep the calling code without its "+".
  const { patientPhone } = essentials;
  if (patientPhone) fields.patientPhone = { ...patientPhone, code: patientPhone.code.replace('+', '') };

  const profiles = collection(patient, 'profile');
  const [known] = profiles.records;
  // Forms send only what they show: an address or insurances that a clinic has entered stay.
  const { coreSharedProfile } = essentials;
  if (coreSharedProfile) fields.coreSharedProfile = { ...(known?.coreSharedProfile as object), ...coreSharedProfile };
  // Whoever began without an account had no address yet.
  if (patient.wasAnonymous && !known?.notificationEmail) Object.assign(fields, mailsTo(patient.email));
  const { firstName = '', lastName = '' } = known
    ? profiles.update(known, fields)
    : profiles.add({ ...emptyProfile(patient), ...fields });
  patient.customData.profileName = `${firstName} ${lastName}`.trim();
}

export const accountOf = (world: World, { provider, email, subject }: Identified): Patient | undefined =>
  [...world.patients.values()].find(
    (patient) =>
      patient.provider === provider && (patient.subject === subject || (email !== '' && patient.email === email)),
  );

/** What a sign-in may take over: a profile that waits for its owner, or what the device collected without an account. */
export interface TakeOver {
  resetAccountId?: string;
  anonymousUser?: string;
  pass?: string;
}

export function patientToTakeOver(world: World, { resetAccountId = '', anonymousUser = '', pass }: TakeOver) {
  const waiting = world.patients.get(resetAccountId);
  if (waiting?.isWaiting) return waiting;
  const anonymous = world.patients.get(anonymousUser);
  if (anonymous?.anonymousPass && anonymous.anonymousPass === pass) return anonymous;
}

/** The link has made an account already. */
export const isActivated = (world: World, { resetAccountId = '' }: TakeOver): boolean =>
  world.patients.get(resetAccountId)?.isWaiting === false;

/** The patient signs in with this account from now on. */
export function giveAccount(patient: Patient, { provider, email, subject }: Identified): void {
  const wasAnonymous = patient.anonymousPass !== undefined;
  Object.assign(patient, { provider, email, subject, isWaiting: false, anonymousPass: undefined, wasAnonymous });
}
