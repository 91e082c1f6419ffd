import type { SpecialtyOption } from '../../model/directory-search';
import type { SpecialtyCode } from '../../model/doctor-parts';

/** Option of a select list. */
export interface Option<Value = string> {
  text: string;
  value: Value;
}

/** Value of a list's first option, which doesn't narrow the search. */
export const ALL = 'all';

export type SearchOrder = 'newest' | 'rating';

/** Choices of the patient, as the screens of the search pass them to each other. */
export interface DoctorSearchFilter {
  /** country code */
  currentCountry?: string;
  /** This field and the next two are "all" if nothing is chosen. */
  doctorSpecialty?: SpecialtyCode;
  doctorLanguage?: string;
  doctorCity?: string;
  /** id of the policy to which the patient's voucher belongs; empty to include doctors who don't accept the voucher */
  doctorVoucher?: string;
  /** true to find only doctors with video appointments */
  doctorVideoCalendar?: boolean;
  sort?: SearchOrder;
}

/** Options of the filters that depend on the country. */
export interface CountryLists {
  allSpecialties: SpecialtyOption[];
  /** "all" is the first option */
  allCities: Option[];
  /** true if the directory has doctors in this country */
  hasLocationData: boolean;
}

/** All options of the filter screen. */
export interface FilterLists extends CountryLists {
  allCountries: Option[];
  /** "all" is the first option */
  allLanguages: Option[];
  /** the options "with voucher" and "without voucher"; empty if no filter for vouchers is offered */
  voucherOptions: Option[];
}

export interface FindDoctorOptions {
  /** true to ask the patient first in which state they live, such as Texas */
  confirmLocationEnabled?: boolean;
}
