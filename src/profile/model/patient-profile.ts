import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { FamilyMember } from './family';
import type { LabResult } from './lab-results';
import type { BirthDate, PatientPhone, Sex } from './person';
import type { VitalSigns } from './vital-signs';

/** All that is known of one person: the account holder, or the family member who is active. Any field may be missing:
 *  without a connection and without a copy the record holds an empty `bloodPressure` and nothing else. */
export interface PatientProfile extends VitalSigns {
  _id?: string;
  /** whose record it is; a family member's equals the id of the active profile */
  userId?: string;
  /** only on a family member's record: the main account */
  parentId?: string;
  parentFullName?: string;
  dateUpdated?: IsoDate;
  language?: string;

  /** with the middle name where the edition asks for one */
  firstName?: string;
  lastName?: string;
  fullName?: { firstName: string; middleName: string; lastName: string };
  /** empty text: the date was cleared */
  birthYear?: number | '';
  birthDate?: BirthDate | null;
  sex?: Sex;
  personalEmail?: string;
  patientPhone?: PatientPhone;
  /** two letters */
  locationCountry?: string;

  /** null: the person says that there are none; empty: nothing is recorded */
  allergies?: string[] | null;
  eyeColor?: string;
  hairColor?: string;
  bloodType?: 'O' | 'A' | 'B' | 'AB' | null;
  /** 0 positive, 1 negative */
  rhesusFactor?: 0 | 1 | null;

  /** on the main profile, and sent with a member's too */
  familyMembers?: FamilyMember[];
  labResults?: LabResult[];
  coreSharedProfile?: CoreSharedProfile;
  /** linked accounts of the booking platform */
  ordavio?: LinkedAccount[];

  notifyByEmail?: boolean;
  notificationEmail?: string;
  ordavioNotifications?: Partial<
    Record<'email_confirm' | 'email_remind' | 'sms_remind' | 'email_review' | 'synced', boolean>
  >;
  mfaSettings?: {
    softwareTokenMfa?: boolean;
    smsMfa?: boolean;
    phoneNumber?: string;
    hasRememberedDevices?: boolean;
  };

  askedForRating?: boolean;
  /** the questions before a first case were answered */
  asked?: boolean;
  /** personal filter of the doctor search */
  providerFilter?: object;
  patientType?: unknown;
}

export interface NamedEntry {
  id: string;
  name: string;
}

/** Fields that the booking platform shares. They are saved as a whole. */
export interface CoreSharedProfile {
  region?: NamedEntry | null;
  state?: NamedEntry | null;
  sexAtBirth?: NamedEntry | null;
  /** IANA id, or empty */
  patientTimezone?: string;
  /** the current insurer as the server knows it; never written */
  insurance?: NamedEntry;
  insurances?: (NamedEntry & { code: string })[];
  address?: string;
  address2?: string;
  city?: string;
  zipCode?: string;
}

/** Goes back to the server with all the fields that it came with. */
export interface LinkedAccount {
  /** host of the platform's site */
  site: string;
  /** two letters */
  siteLocation?: string;
  [field: string]: unknown;
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    /** `getAll` answers the active profile as its first record. */
    profile: RestService<PatientProfile>;
  }
}
