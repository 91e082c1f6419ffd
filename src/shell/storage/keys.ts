import type { Account } from '../../platform/identity/anonymous-upgrade';
import type { AppLink } from '../../platform/native-shell';
import type { AppRequest } from '../links/app-requests';
import type { PushPayload } from '../notifications/payloads';
import type { UserData } from '../user/user-data';
import { localItems, sessionItems } from './device-storage';
import { OwnedItems } from './owned-items';
import { type Format, json, plainText, StoredValue } from './stored-value';

const text = (key: string) => new StoredValue(localItems, key, plainText);
const record = <Value>(key: string) => new StoredValue(localItems, key, json<Value>());
const sessionText = (key: string) => new StoredValue(sessionItems, key, plainText);

const vemo = record<UserData>('vemo');
const lastUser = () => vemo.read()?.id && String(vemo.read()?.id);
/** Of whoever is the last one to have signed in when it is written: for anybody else it doesn't exist. */
const textOfLast = (key: string, items = localItems) =>
  new StoredValue(new OwnedItems(items, lastUser), key, plainText);

/** A second factor is to be turned on or off. */
interface FactorRequest {
  checked: boolean;
  /** milliseconds */
  date: number;
}

/** The register of what all pages share on the device, and what deletes it. Collections of a user are not listed:
 *  `StorageService` and `CacheService` put the user's id before their names. */
export const stored = {
  // Of the device.
  /** host of the service; deleted by nothing */
  vemoraUrl: text('vemoraUrl'),
  /** of the interface; deleted by nothing */
  language: text('language'),
  /** whose letters the browser has a font for; deleted by nothing */
  fontLanguage: text('fontLanguage'),
  /** section of the next start; deleted by nothing */
  vemoraSection: text('vemoraSection'),
  /** "true" keeps the invitation to install the application away; deleted by hand */
  disableAppBanner: text('disableAppBanner'),
  /** "true" once the help before the first voice message was shown; deleted by nothing */
  vemoHasRecordedAudio: text('vemoHasRecordedAudio'),
  /** "true" once the patient has closed the offer of mails for unread messages; deleted by nothing */
  suggestNotifyByEmailDiscarded: text('suggestNotifyByEmailDiscarded'),
  /** of the page analytics; deleted by nothing */
  analyticsClientId: text('analyticsClientId'),
  /** milliseconds, for tests; deleted by hand */
  delayTime: record<number>('delayTime'),
  /** rounds of the symptom checker, for tests; deleted by hand */
  symptomStepCount: record<number>('vemoraDev-symptomStepCount'),
  /** hours in which a doctor has to answer, for tests; deleted by hand */
  testResponse: record<number>('test_response'),
  /** milliseconds of silence before a doctor's assistant speaks, for tests; deleted by hand */
  assistantTimeout: record<number>('vemoraDev-assistantTimeout'),

  // Units that a reader of shared records chose; deleted by nothing.
  weightUnitShare: record<0 | 1>('weightUnitShare'),
  heightUnitShare: record<0 | 1>('heightUnitShare'),
  temperatureUnitShare: record<0 | 1>('temperatureUnitShare'),
  bloodGlucoseUnitShare: record<0 | 1>('bloodGlucoseUnitShare'),

  // Of whoever signed in last. The next sign-in writes them anew; the end of an account deletes them, and keeps
  // what belongs to the device's user without one.
  sessionCookie: text('sessionCookie'),
  vemo,
  /** false for an anonymous user */
  vemoIsSocialUser: record<boolean>('vemoIsSocialUser'),
  /** Signs an anonymous user in. Deleted when an account takes over the anonymous data. */
  vemoCurrentUser: record<object>('vemoCurrentUser'),
  /** the identity of the device's user without an account; deleted when an account takes over the anonymous data */
  anonymousIdentityId: text('anonymousIdentityId'),
  /** the account that will; deleted when it has */
  pendingAnonymousUpdate: record<Account>('pendingAnonymousUpdate'),
  /** that somebody without an account came with; deleted when an account takes over the anonymous data */
  familyInvitationCode: text('familyInvitationCode'),
  provider: text('provider'),
  userEmail: text('user-email'),
  registrationEmail: text('registration-email'),
  profileName: text('profileName'),
  /** what a partner's site said of a user whose keys are missing */
  samlVemoData: text('samlVemoData'),
  /** whether reminders of treatments are sent; for scripts of editions */
  sendNotifications: record<boolean>('sendNotifications'),
  /** deleted by signing out and by the sign-in page */
  appInfo: record<{ versions: Record<string, string> }>('appInfo'),

  // What this device is registered with for notifications. Signing out deletes them.
  /** the phone's push token, once the service has it; also deleted by the sign-in page */
  deviceToken: text('deviceToken'),
  /** Safari's push token */
  webDeviceToken: textOfLast('webDeviceToken'),
  /** "true" once another browser's push worker has subscribed */
  webPushSubscribed: textOfLast('webPushSubscribed'),
  /** "true" once the pass for the phone's wallet was offered */
  applePassChecked: textOfLast('applePassChecked'),
  /** "true" once Safari's notifications were offered; deleted by nothing */
  webPushRequested: text('webPushRequested'),

  // From one page to the next, which deletes them when it reads them.
  refreshData: record<boolean>('refreshData'),
  /** from the phone's launcher, which couldn't ask the service */
  isUserDataOld: record<boolean>('isUserDataOld'),
  appLinkEventData: record<AppLink>('appLinkEventData'),
  /** from the sign-in page: an account of the booking platform that isn't linked yet */
  ordavioLinkData: record<object>('ordavioLinkData'),
  /** the document for the viewer page, and the key that opens its files; also deleted by signing out, and by the sign-in of
   *  somebody else */
  currentImageData: record<object>('currentImageData'),
  currentUserPrivateKey: text('currentUserPrivateKey'),

  // From the two-factor settings to the sign-in page, which carries them out when they are not older than ten seconds.
  softwareTokenMfa: record<FactorRequest>('softwareTokenMfa'),
  smsMfa: record<FactorRequest>('smsMfa'),
  revokeDevices: record<{ shouldRevokeDevices: true; date: number }>('revokeDevices'),
  /** telephone code for a new number, such as "+359"; deleted when a factor has changed */
  countryCode: text('countryCode'),
  /** and back: the settings open again */
  fromMfa: record<boolean>('fromMfa'),

  // Of the browser tab, deleted when it closes.
  /** of a special user */
  specialSessionCookie: sessionText('sessionCookie'),
  vemoraStartMode: sessionText('vemoraStartMode'),
  removeStartMode: sessionText('removeStartMode'),
  /** what the viewer page was given, for its own reload, and the id of the user who gave it; also deleted when they have
   *  signed out */
  shownImageData: sessionText('currentImageData'),
  shownImageKey: sessionText('currentUserPrivateKey'),
  shownImageOwner: sessionText('currentImageOwner'),
  /** the conversation of the call that the page is in, or the open one, which offers a call: a reload leads back to it. Deleted
   *  when the call is over, or when the user goes on without it */
  runningCall: new StoredValue(sessionItems, 'runningCall', json<{ userId: string; shareId: string }>()),
  /** The patient came through a clinic that shows only its own doctors: "true", its code, name and the doctor. All four
   *  are deleted by leaving the clinic. */
  customIsIsolated: textOfLast('customIsIsolated', sessionItems),
  customGroupCode: textOfLast('customGroupCode', sessionItems),
  customIsolationName: textOfLast('customIsolationName', sessionItems),
  customDoctorId: textOfLast('customDoctorId', sessionItems),
};

/** A value that other users of the device must not see. */
export interface OwnedKey<Value> {
  name: string;
  format: Format<Value>;
}

const ownText = (name: string): OwnedKey<string> => ({ name, format: plainText });
const ownRecord = <Value>(name: string): OwnedKey<Value> => ({ name, format: json<Value>() });

/** Health and identity data under plain names. Read them with `StorageService.own`: it knows whose they are, and they
 *  are deleted when somebody else signs in. Those that end in a mark are followed by the name of one of several. */
export const ownedKeys = {
  /** text being typed; alone for a new message, else followed by "_" and the conversation; deleted when it is sent */
  messageDraft: ownText('newMessageDaft'),
  /** text that a page had in a note when it went away, and what the note said before, by the note or the condition; deleted
   *  when the note is left */
  noteDraft: ownRecord<{ opened: string; text: string }>('noteDraft-'),
  /** who a prescription is for; of a member of the family, followed by "_" and their id; deleted by nothing */
  prescriptionPatientDetails: ownRecord<Record<string, string>>('prescriptionPatientDetails'),
  /** half-filled questionnaires, by the message or the person's app that asks; deleted when they are sent */
  medicalForm: ownRecord<object>('medicalFormData-v2-'),
  /** what a link asks for, by its name; deleted when it is there, or given up */
  openedLink: ownRecord<AppRequest>('openedLink-'),
  /** the notification that was tapped last; deleted when it opens */
  tappedNotification: ownRecord<PushPayload>('tappedNotification'),
  /** what the phone's health store has, by the field of the record; deleted by nothing */
  measured: ownRecord<Measured>('measured-'),
  /** followed by who answers and by the sex */
  birthYear: ownRecord<number>('birthYear'),
  /** Names that were looked up. The lists say which; both are deleted when the server has new information. */
  conditionList: ownRecord<LookUpList>('conditions'),
  condition: ownRecord<object[]>('condition_'),
  medicineList: ownRecord<LookUpList>('medicines'),
  medicine: ownRecord<object[]>('medicine_'),
};

/** An answer to reminders, by its id. It outlasts the visits of others, and is deleted when the service has it. */
export const unsentDoses = ownRecord<object>('unsentDose-');

/** The newest readings of one kind that this phone knows of. */
export interface Measured {
  /** The health store may tell both again: what it told last, whoever was shown, and what was typed here last. */
  told?: Reading;
  typed?: Reading;
  /** on its way into the record */
  waiting?: Reading;
  /** what the record last got from here */
  stored?: unknown;
}

interface Reading {
  value: unknown;
  /** milliseconds */
  time: number;
}

interface LookUpList {
  version: string;
  list: string[];
}
