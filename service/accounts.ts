import { systemPropertyTags } from './demo/property-tags';
import { collection } from './entities/kinds';
import type { Patient, Provider, World } from './world';

/** Returns the service's settings for a new user. */
export const newSettings = () => ({
  isReadOnly: false,
  mfaEnabled: true,
  userHasDevice: false,
  sendToPharmacyEnabled: true,
  protocolsEnabled: true,
  consultationEndTime: 3 * 86_400_000,
  // Shows the links to the website on which patients book appointments.
  calendarVisible: true,
  calendarCountry: 'bg',
  systemPropertyTags,
});

/** Person whom the token of a sign-in identifies. */
export interface Identified {
  provider: Provider;
  /** in lower case; empty if the provider doesn't reveal it */
  email: string;
  /** id by which the provider knows the person */
  subject: string;
}

/** Token from a sign-in provider: a text, or for Facebook an object. */
export type ProviderToken = string | { accessToken: string };

function claimsOf(token: string): { sub?: string; email?: string } {
  try {
    return JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString());
  } catch {
    // Some tokens contain no data about the person.
    return {};
  }
}

/** Returns the person whom a provider's token identifies. The signature isn't checked, because that would need a
 *  connection to the provider. */
export function identifiedBy(provider: Provider, token: ProviderToken): Identified {
  const text = typeof token === 'string' ? token : token.accessToken;
  const { sub = text, email = '' } = claimsOf(text);
  return { provider, subject: sub, email: email.toLowerCase() };
}

/** Data that people enter about themselves when they register. Not all of it belongs to the profile. */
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

/** Returns the profile fields that turn on mails for unread messages, if there is an address. */
const mailsTo = (email: string) => ({ notifyByEmail: email !== '', notificationEmail: email });

/** Returns the profile of somebody who hasn't entered anything yet. */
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
  // The request contains this list only if the patient's form has shown the terms. The list is missing if the patient
  // only chooses a password for a profile that a clinic has created. Such a patient hasn't accepted the terms yet.
  if (essentials.acceptedTermsList) patient.termsAccepted = true;
  const fields: Record<string, unknown> = {};
  for (const name of FIELDS) if (essentials[name] !== undefined) fields[name] = essentials[name];
  if (essentials.birthDate) fields.birthYear = essentials.birthDate.year;
  // Profiles contain the calling code without its "+".
  const { patientPhone } = essentials;
  if (patientPhone) fields.patientPhone = { ...patientPhone, code: patientPhone.code.replace('+', '') };

  const profiles = collection(patient, 'profile');
  const [known] = profiles.records;
  // Merged with the stored data, because a form sends only the fields that it shows. Addresses and insurances that a
  // clinic has entered must stay.
  const { coreSharedProfile } = essentials;
  if (coreSharedProfile) fields.coreSharedProfile = { ...(known?.coreSharedProfile as object), ...coreSharedProfile };
  // Somebody who used the application without an account had no address for mails about unread messages. These mails
  // are turned on now that there is an account.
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

/** Patient whose existing data a new account takes over. */
export interface TakeOver {
  /** id of a profile that a clinic has prepared for the patient */
  resetAccountId?: string;
  /** id of a patient who has used the application without an account */
  anonymousUser?: string;
  /** proof that the request comes from the device of `anonymousUser` */
  pass?: string;
}

export function patientToTakeOver(world: World, { resetAccountId = '', anonymousUser = '', pass }: TakeOver) {
  const waiting = world.patients.get(resetAccountId);
  if (waiting?.isWaiting) return waiting;
  const anonymous = world.patients.get(anonymousUser);
  if (anonymous?.anonymousPass && anonymous.anonymousPass === pass) return anonymous;
}

/** Returns whether the profile of an activation link already has an account. */
export const isActivated = (world: World, { resetAccountId = '' }: TakeOver): boolean =>
  world.patients.get(resetAccountId)?.isWaiting === false;

/** Gives the patient an account, with which they sign in from now on. */
export function giveAccount(patient: Patient, { provider, email, subject }: Identified): void {
  const wasAnonymous = patient.anonymousPass !== undefined;
  Object.assign(patient, { provider, email, subject, isWaiting: false, anonymousPass: undefined, wasAnonymous });
}
