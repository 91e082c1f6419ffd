import type { MultilingualText } from '../../shell/requests/wire-types';
import type { DirectoryDoctor } from './directory-doctor';
import type { SpecialtyCode } from './doctor-parts';

/** Where the patient is, and what the directory has in each country. */
export interface PatientLocationData {
  countryCode?: string;
  locationItems?: LocationItem[];
}

interface LocationItem {
  countryCode?: string;
  data?: { specialties?: SpecialtyCode[]; cities?: City[] };
}

export interface City {
  name: MultilingualText;
  code: string;
}

/** What the patient looks for. Fields without a value aren't sent. */
export interface DoctorSearchQuery {
  /** country code; null: everywhere */
  location?: string | null;
  name?: string;
  specialty?: SpecialtyCode;
  language?: string;
  city?: string;
  /** policy of the patient's voucher */
  voucher?: string;
  doctorVideoCalendar?: true;
  sort?: 'newest' | 'rating';
  /** both as the profile has them */
  patientType?: unknown;
  providerFilter?: object;
  /** missing: both */
  doctorType?: 'doctor' | 'hospital';
  /** the last item of the page before, as it came */
  lastItem?: object;
  /** only doctors of one clinic */
  groupCode?: string;
  doctorId?: string;
  /** key of a care protocol, and the doctor whose protocol it is */
  protocol?: string;
  protocolDoctor?: string;
  [ofCaller: string]: unknown;
}

export interface DoctorSearchReply {
  items: { doctorData: DirectoryDoctor }[];
  hasMore: boolean;
}

export interface SpecialtyOption {
  text: string;
  value: SpecialtyCode;
  key: string;
  isFeatured?: boolean;
  featureOrder?: number;
}
