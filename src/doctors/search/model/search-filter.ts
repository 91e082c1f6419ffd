import type { SpecialtyOption } from '../../model/directory-search';
import type { SpecialtyCode } from '../../model/doctor-parts';

/** An entry of a chooser. */
export interface Option<Value = string> {
  text: string;
  value: Value;
}

/** The value of the first entry of a list, which restricts nothing. */
export const ALL = 'all';

export type SearchOrder = 'newest' | 'rating';

/** What the patient has chosen, as the screens of the search hand it to each other. */
export interface DoctorSearchFilter {
  /** country code */
  currentCountry?: string;
  /** these three are "all" where nothing is chosen */
  doctorSpecialty?: SpecialtyCode;
  doctorLanguage?: string;
  doctorCity?: string;
  /** policy of the patient's voucher; empty: also doctors who don't take it */
  doctorVoucher?: string;
  /** only doctors with video appointments */
  doctorVideoCalendar?: boolean;
  sort?: SearchOrder;
}

/** What can be chosen in one country. */
export interface CountryLists {
  allSpecialties: SpecialtyOption[];
  /** "all" comes first */
  allCities: Option[];
  /** Somebody is listed there. */
  hasLocationData: boolean;
}

/** Everything that the filter screen offers. */
export interface FilterLists extends CountryLists {
  allCountries: Option[];
  /** "all" comes first */
  allLanguages: Option[];
  /** with the voucher, without; empty for a patient who has none */
  voucherOptions: Option[];
}

export interface FindDoctorOptions {
  /** Asks first in which state the patient is. The search is then the first view of its section. */
  confirmLocationEnabled?: boolean;
}
