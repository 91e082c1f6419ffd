import { localItems, sessionItems } from '../shell/storage/device-storage';
import { json, plainText, StoredValue } from '../shell/storage/stored-value';
import type { FormVisit } from './forms/form-visit';

const text = (key: string) => new StoredValue(localItems, key, plainText);
const record = <Value>(key: string) => new StoredValue(localItems, key, json<Value>());

/** Values that only the sign-in page stores, and when they are deleted. Values that other pages also use are listed in
 *  the shell's `storage/keys.ts`. */
export const storedHere = {
  /** name from Apple, which sends it only once; deleted when the profile is filled in */
  appleAccountData: record<{ givenName?: string; familyName?: string }>('appleAccountData'),
  /** country of the IP address in two letters; replaced by each look-up */
  initialCountryCode: text('initialCountryCode'),
  /** code of the last invitation that led to a sign-in; never deleted */
  usedInvitation: text('usedInvitation'),
  /** id of this browser for analytics; never deleted */
  analyticsClientId: text('analyticsClientId'),

  // Values that last as long as the browser tab.
  /** "true" while the user is expected to enter a code from an e-mail */
  emailVerificationWaiting: new StoredValue(sessionItems, 'emailVerificationWaiting', plainText),
  /** forms that the visitor has filled in; deleted when the home page opens, or when the link to a form is opened
   *  again */
  formVisit: new StoredValue(sessionItems, 'formVisit', json<Partial<FormVisit>>()),
};
