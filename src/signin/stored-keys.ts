import { localItems, sessionItems } from '../shell/storage/device-storage';
import { json, plainText, StoredValue } from '../shell/storage/stored-value';
import type { FormVisit } from './forms/form-visit';

const text = (key: string) => new StoredValue(localItems, key, plainText);
const record = <Value>(key: string) => new StoredValue(localItems, key, json<Value>());

/** What only the sign-in page writes or reads, and what deletes it. All else is in the register of the shell. */
export const storedHere = {
  /** {givenName, familyName}, which Apple tells only once; deleted when the profile is filled in */
  appleAccountData: record<{ givenName?: string; familyName?: string }>('appleAccountData'),
  /** two letters, by internet address; each look-up writes it anew */
  initialCountryCode: text('initialCountryCode'),
  /** code of the last invitation by which somebody has signed in; deleted by nothing */
  usedInvitation: text('usedInvitation'),
  /** deleted by nothing */
  analyticsClientId: text('analyticsClientId'),

  // Of the browser tab.
  /** "true" while the code of an e-mail is awaited */
  emailVerificationWaiting: new StoredValue(sessionItems, 'emailVerificationWaiting', plainText),
  /** deleted on the way to the home page */
  formVisit: new StoredValue(sessionItems, 'formVisit', json<Partial<FormVisit>>()),
};
