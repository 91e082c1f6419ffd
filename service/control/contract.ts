import type { SecurityRecord } from '../demo/patient';
import type { OtherProvider } from '../providers/people';
import type { Patient } from '../world';
import type { TestIllnesses } from './illnesses';

export interface NewTestPatient {
  /** language of the records and the pages */
  language?: string;
  /** The account is new: it has no settings, records or family. */
  isNew?: boolean;
  /** The patient has no account yet. Somebody else, such as a clinic, has created the profile. */
  isWaiting?: boolean;
  /** The e-mail address isn't verified yet. */
  isUnconfirmed?: boolean;
  /** provider with which the patient signs in, instead of a password */
  provider?: OtherProvider;
  /** gives the patient a conversation with 3000 messages, and some more conversations */
  hasLongHistory?: boolean;
  /** number of additional conversations, with doctors of the directory */
  conversations?: number;
  /** illnesses that the patient has instead of the demo's */
  illnesses?: TestIllnesses;
  /** milliseconds until doctors reply. With 0, they only write when the test asks for it. */
  answerTime?: number;
}

/** Patient who was created for a test, with all that is needed to sign in. */
export interface TestPatient {
  id: string;
  email: string;
  password: string;
  language: string;
  /** token of an open session */
  session: string;
  cookie: { name: string; value: string };
  securityKey: SecurityRecord;
}

/** Fields of a patient that a test can change directly. */
export type PatientFields = Partial<
  Pick<Patient, 'answerTime' | 'language' | 'sendNotifications' | 'termsAccepted' | 'hasApplePass' | 'customData'>
>;
