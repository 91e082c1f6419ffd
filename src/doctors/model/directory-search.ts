import type { MultilingualText } from '../../shell/requests/wire-types';
import type { DirectoryDoctor } from './directory-doctor';
import type { SpecialtyCode } from './doctor-parts';

/** Patient's country, and the specialties and cities that the directory has in each country. */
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

/** Query for a search in the directory. Undefined fields aren't sent. */
export interface DoctorSearchQuery {
  /** country code; null to search everywhere */
  location?: string | null;
  name?: string;
  specialty?: SpecialtyCode;
  language?: string;
  city?: string;
  /** id of the policy to which the patient's voucher belongs */
  voucher?: string;
  doctorVideoCalendar?: true;
  sort?: 'newest' | 'rating';
  /** This field and the next one come from the patient's profile. */
  patientType?: unknown;
  providerFilter?: object;
  /** kind of result; if missing, both doctors and clinics are found */
  doctorType?: 'doctor' | 'hospital';
  /** last item of the previous page, unchanged; the next page begins after it */
  lastItem?: object;
  /** code of a clinic, to find only its doctors */
  groupCode?: string;
  /** id of a doctor, to find only this doctor; ignored if there is a `groupCode` */
  doctorId?: string;
  /** key of a care protocol, to find only doctors who offer it */
  protocol?: string;
  /** Id of the doctor whom the patient chose when adding the care protocol `protocol` to the profile. The server
   *  decides how this doctor changes the result. */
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
