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
/** Creates a value that belongs to the user who has signed in last. Other users can't read it. */
const textOfLast = (key: string, items = localItems) =>
  new StoredValue(new OwnedItems(items, lastUser), key, plainText);

/** Request to turn a second factor of the sign-in on or off. */
interface FactorRequest {
  checked: boolean;
  /** time of the request, in milliseconds */
  date: number;
}

/** Values that the pages share on a device. Comments say when a value is deleted. */
export const stored = {
  // Values of the device:
  /** host of the service; never deleted */
  vemoraUrl: text('vemoraUrl'),
  /** language of the interface; never deleted */
  language: text('language'),
  /** Language whose font the browser has already loaded. Other languages may need another font file, which the page
   *  loads only after its start. Never deleted. */
  fontLanguage: text('fontLanguage'),
  /** section in which the next visit begins; never deleted */
  vemoraSection: text('vemoraSection'),
  /** "true" if the invitation to install the application stays hidden, on a developer's machine; deleted by hand */
  disableAppBanner: text('disableAppBanner'),
  /** "true" once the help for the first voice message was shown; never deleted */
  vemoHasRecordedAudio: text('vemoHasRecordedAudio'),
  /** "true" once the patient has refused e-mails about unread messages; never deleted */
  suggestNotifyByEmailDiscarded: text('suggestNotifyByEmailDiscarded'),
  /** id of the visitor for the page analytics; never deleted */
  analyticsClientId: text('analyticsClientId'),
  /** milliseconds by which the service delays its replies, for tests; deleted by hand */
  delayTime: record<number>('delayTime'),
  /** number of rounds in the symptom checker, for tests; deleted by hand */
  symptomStepCount: record<number>('vemoraDev-symptomStepCount'),
  /** hours in which a doctor has to answer, for tests; deleted by hand */
  testResponse: record<number>('test_response'),
  /** milliseconds of silence before a doctor's assistant speaks, for tests; deleted by hand */
  assistantTimeout: record<number>('vemoraDev-assistantTimeout'),

  // Units that a reader of shared records has chosen. 1 stands for kg, cm, °C and mmol/l, and 0 for pounds, feet, °F
  // and mg/dl. Never deleted:
  weightUnitShare: record<0 | 1>('weightUnitShare'),
  heightUnitShare: record<0 | 1>('heightUnitShare'),
  temperatureUnitShare: record<0 | 1>('temperatureUnitShare'),
  bloodGlucoseUnitShare: record<0 | 1>('bloodGlucoseUnitShare'),

  // Values of the user who has signed in last. Unless a comment says otherwise, the next sign-in overwrites them, and
  // deleting the account removes them:
  /** token of the user's session; also deleted by signing out */
  sessionCookie: text('sessionCookie'),
  vemo,
  /** false for a user without an account */
  vemoIsSocialUser: record<boolean>('vemoIsSocialUser'),
  /** data with which an anonymous user signs in; deleted when an account takes over their data */
  vemoCurrentUser: record<object>('vemoCurrentUser'),
  /** id that the identity service has given to the device's anonymous user; deleted when an account takes over their
   *  data */
  anonymousIdentityId: text('anonymousIdentityId'),
  /** account to which the anonymous user's data is moving; this value is deleted after the move */
  pendingAnonymousUpdate: record<Account>('pendingAnonymousUpdate'),
  /** code with which an anonymous user was invited to a family; deleted when an account takes over their data */
  familyInvitationCode: text('familyInvitationCode'),
  provider: text('provider'),
  userEmail: text('user-email'),
  registrationEmail: text('registration-email'),
  profileName: text('profileName'),
  /** data that a partner's site has passed on about the user; not overwritten by the next sign-in */
  samlVemoData: text('samlVemoData'),
  /** whether the patient gets reminders of treatments; read only by clinics' scripts; not overwritten by the next
   *  sign-in */
  sendNotifications: record<boolean>('sendNotifications'),
  /** version numbers of data that can change without a new version of the application; deleted by signing out and by
   *  the sign-in page */
  appInfo: record<{ versions: Record<string, string> }>('appInfo'),

  // Signing out deletes these values, unless a comment says otherwise:
  /** the phone's push token, stored once the service has it; also deleted by the sign-in page */
  deviceToken: text('deviceToken'),
  /** push token of Safari */
  webDeviceToken: textOfLast('webDeviceToken'),
  /** "true" once a browser other than Safari has subscribed to push notifications */
  webPushSubscribed: textOfLast('webPushSubscribed'),
  /** "true" once the pass for the phone's wallet was offered */
  applePassChecked: textOfLast('applePassChecked'),
  /** "true" once notifications in Safari were offered; never deleted */
  webPushRequested: text('webPushRequested'),

  // Values for the next page, which deletes them when it has read them:
  refreshData: record<boolean>('refreshData'),
  /** set by the page that starts the application on phones, if it couldn't load the user's data from the service */
  isUserDataOld: record<boolean>('isUserDataOld'),
  appLinkEventData: record<AppLink>('appLinkEventData'),
  /** stored by the sign-in page: data of a booking platform account that still has to be linked to the user's
   *  account */
  ordavioLinkData: record<object>('ordavioLinkData'),
  /** document for the viewer page; deleted after a minute if that page doesn't open, or by signing out */
  currentImageData: record<object>('currentImageData'),
  /** private key that the viewer page needs to open the files of the document in `currentImageData`; removed from the
   *  storage together with `currentImageData` */
  currentUserPrivateKey: text('currentUserPrivateKey'),

  // Requests from the two-factor settings to the sign-in page. That page ignores requests that are older than ten
  // seconds.
  softwareTokenMfa: record<FactorRequest>('softwareTokenMfa'),
  smsMfa: record<FactorRequest>('smsMfa'),
  revokeDevices: record<{ shouldRevokeDevices: true; date: number }>('revokeDevices'),
  /** Country code, such as "+359", that the sign-in page suggests when the user enters the telephone number for the
   *  codes of the second factor. Deleted when this second factor is turned on or off. */
  countryCode: text('countryCode'),
  /** set by the sign-in page after a change of the second factor, so that the two-factor settings open again */
  fromMfa: record<boolean>('fromMfa'),

  // Values of the browser tab, which are deleted when it closes:
  /** token of the separate session in which the signed-in user sees somebody else's health records */
  specialSessionCookie: sessionText('sessionCookie'),
  vemoraStartMode: sessionText('vemoraStartMode'),
  removeStartMode: sessionText('removeStartMode'),
  // Document that the viewer page shows, and the private key and id of the signed-in user. Deleted by signing out:
  shownImageData: sessionText('currentImageData'),
  shownImageKey: sessionText('currentUserPrivateKey'),
  shownImageOwner: sessionText('currentImageOwner'),
  /** Conversation in which the user has joined a call or can join one. Opens again after a reload of the page. */
  runningCall: new StoredValue(sessionItems, 'runningCall', json<{ userId: string; shareId: string }>()),
  // Stored only while the patient sees the doctors of a single clinic:
  customIsIsolated: textOfLast('customIsIsolated', sessionItems),
  customGroupCode: textOfLast('customGroupCode', sessionItems),
  customIsolationName: textOfLast('customIsolationName', sessionItems),
  customDoctorId: textOfLast('customDoctorId', sessionItems),
};

/** Key of a value that other users of the device must not see. */
export interface OwnedKey<Value> {
  name: string;
  format: Format<Value>;
}

const ownText = (name: string): OwnedKey<string> => ({ name, format: plainText });
const ownRecord = <Value>(name: string): OwnedKey<Value> => ({ name, format: json<Value>() });

/** Health and identity data. Read them only with `StorageService.own`, which hides them from other users. */
export const ownedKeys = {
  /** Text of an unsent message. For an existing conversation, the key is followed by "_" and the id of the
   *  conversation. Deleted when the message is sent. */
  messageDraft: ownText('newMessageDaft'),
  /** Unsaved `text` of a note. `opened` is the text before the changes. Deleted when the user leaves the note. */
  noteDraft: ownRecord<{ opened: string; text: string }>('noteDraft-'),
  /** Person whom a prescription is for. For a family member the key is followed by "_" and their id. */
  prescriptionPatientDetails: ownRecord<Record<string, string>>('prescriptionPatientDetails'),
  /** Half-filled form. The key is followed by an id, for example that of the message that asks for the form. Deleted
   *  when the form is sent. */
  medicalForm: ownRecord<object>('medicalFormData-v2-'),
  /** Request that a link or the site makes to the application. The key is followed by the name of the request. Deleted
   *  when the request was handled or given up. */
  openedLink: ownRecord<AppRequest>('openedLink-'),
  /** notification that the user has tapped, stored until the application can open it, for example after a sign-in */
  tappedNotification: ownRecord<PushPayload>('tappedNotification'),
  /** Latest readings, from the phone's health store or typed by the patient. The key is followed by the field of the
   *  health record to which they belong. */
  measured: ownRecord<Measured>('measured-'),
  /** Year of birth, as last entered in the symptom checker. The key is followed by the person for whom it was entered,
   *  and by their sex. */
  birthYear: ownRecord<number>('birthYear'),
  /** keys of all stored search results for illnesses */
  conditionList: ownRecord<LookUpList>('conditions'),
  /** Search result. The key is followed by the name that was searched for. */
  condition: ownRecord<object[]>('condition_'),
  /** keys of all stored search results for medicines */
  medicineList: ownRecord<LookUpList>('medicines'),
  /** Search result. The key is followed by the name that was searched for. */
  medicine: ownRecord<object[]>('medicine_'),
};

/** Patient's answer about a dose, kept until the service has received it. The key is followed by an id. The answer
 *  isn't deleted when another user signs in. */
export const unsentDoses = ownRecord<object>('unsentDose-');

/** Latest readings of one kind that this phone knows. */
export interface Measured {
  /** latest reading from the phone's health store; ignored when the health store reports it again */
  told?: Reading;
  /** latest reading that the patient has typed; older readings from the health store don't replace it */
  typed?: Reading;
  /** reading that still has to be saved in the health record */
  waiting?: Reading;
  /** value that this phone has last saved in the health record */
  stored?: unknown;
}

interface Reading {
  value: unknown;
  /** time at which the value was measured, in milliseconds */
  time: number;
}

interface LookUpList {
  version: string;
  list: string[];
}
