import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { FamilyMember } from './family';
import type { LabResult } from './lab-results';
import type { BirthDate, PatientPhone, Sex } from './person';
import type { VitalSigns } from './vital-signs';

/** Health record of the account holder or of a family member. */
export interface PatientProfile extends VitalSigns {
  /** missing if the person has no record, or if the record couldn't be read */
  _id?: string;
  /** id of the person: the account holder's user id, or the family member's id in `familyMembers` */
  userId?: string;
  /** id of the account holder; only in a family member's record */
  parentId?: string;
  parentFullName?: string;
  dateUpdated?: IsoDate;
  language?: string;

  /** first name; includes the middle name if the clinic asks for one */
  firstName?: string;
  lastName?: string;
  fullName?: { firstName: string; middleName: string; lastName: string };
  /** an empty text if the birth date was deleted */
  birthYear?: number | '';
  birthDate?: BirthDate | null;
  sex?: Sex;
  personalEmail?: string;
  patientPhone?: PatientPhone;
  /** country code with two letters */
  locationCountry?: string;

  /** null if the person has confirmed that there are no allergies; an empty list if nothing is recorded */
  allergies?: string[] | null;
  eyeColor?: string;
  hairColor?: string;
  bloodType?: 'O' | 'A' | 'B' | 'AB' | null;
  /** 0 positive, 1 negative */
  rhesusFactor?: 0 | 1 | null;

  /** All members of the family. The service stores the list in the account holder's record, and returns it with each
   *  member's record. */
  familyMembers?: FamilyMember[];
  labResults?: LabResult[];
  coreSharedProfile?: CoreSharedProfile;
  /** linked accounts on the booking partner's sites */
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
  /** True if the account holder has already answered the questions about themselves that come before a new case, such
   *  as their year of birth. The answers are in this record, so the next new case doesn't ask these questions again. */
  asked?: boolean;
  /** personal filter of the doctor search */
  providerFilter?: object;
  patientType?: unknown;
}

export interface NamedEntry {
  id: string;
  name: string;
}

/** Fields that are also sent to the booking partner, the company through which the patient books appointments. The
 *  profile's form saves them as one object: if one field has changed, all the others are sent with it. */
export interface CoreSharedProfile {
  region?: NamedEntry | null;
  state?: NamedEntry | null;
  sexAtBirth?: NamedEntry | null;
  /** IANA name of the time zone, or empty */
  patientTimezone?: string;
  /** current insurer; only the server changes it */
  insurance?: NamedEntry;
  insurances?: (NamedEntry & { code: string })[];
  address?: string;
  address2?: string;
  city?: string;
  zipCode?: string;
}

/** Account on a site of the booking partner. */
export interface LinkedAccount {
  /** host name of the partner's site */
  site: string;
  /** country code with two letters */
  siteLocation?: string;
  /** further fields from the partner, which are sent to the service unchanged */
  [field: string]: unknown;
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    /** Health record of one person. `getAll` resolves with a list whose first item is this record. The application
     *  ignores any other items. */
    profile: RestService<PatientProfile>;
  }
}
