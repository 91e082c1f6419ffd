import type { SecurityRecord } from '../demo/patient';
import type { OtherProvider } from '../providers/people';
import type { Patient } from '../world';
import type { TestIllnesses } from './illnesses';

export interface NewTestPatient {
  /** of the records and the pages */
  language?: string;
  /** has only just made an account: no settings, records or family */
  isNew?: boolean;
  /** The profile waits for its owner, who has no account yet. */
  isWaiting?: boolean;
  /** Nobody has proved yet that the e-mail address is the patient's. */
  isUnconfirmed?: boolean;
  /** how the patient signs in, when it isn't by password */
  provider?: OtherProvider;
  /** also has the conversations of the demo, one of them with 3000 messages */
  hasLongHistory?: boolean;
  /** as many more conversations, with doctors of the directory */
  conversations?: number;
  /** in place of the demo's: `{ past: 40 }`, `{ active: 100, symptoms: 20 }`, `{ active: 1, medicines: 1, timesADay: 4, days: 365 }` */
  illnesses?: TestIllnesses;
  /** milliseconds until doctors answer; 0: they only write when the test asks for it */
  answerTime?: number;
}

/** A patient that a test has asked for, with every way in. */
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

/** What a test may change of a patient directly. */
export type PatientFields = Partial<
  Pick<Patient, 'answerTime' | 'language' | 'sendNotifications' | 'termsAccepted' | 'hasApplePass' | 'customData'>
>;
