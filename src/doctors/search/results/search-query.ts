import { plainCopy } from '../../../toolkit';
import type { DoctorSearchQuery } from '../../model/directory-search';
import type { SpecialtyCode } from '../../model/doctor-parts';
import { ALL, type Option, type SearchOrder } from '../model/search-filter';

/** What is chosen on the screen. */
export interface SearchChoice {
  searchText: string;
  currentCountry?: Option;
  doctorCity?: Option;
  doctorSpecialty?: Option<SpecialtyCode>;
  doctorLanguage?: Option;
  doctorVoucher?: Option;
  doctorVideoCalendar: boolean;
  searchOrder?: Option<SearchOrder>;
  /** both as the profile has them */
  patientType?: unknown;
  providerFilter?: object;
  /** fixed by whoever opened the search */
  serverFilter?: object;
}

const chosen = <Value>(option?: Option<Value>): Value | undefined =>
  option?.value === ALL || !option?.value ? undefined : option.value;

/** Fields without a value stay out. The order is that in which searches are counted. */
function queryOf(choice: SearchChoice, fields: Partial<DoctorSearchQuery>): DoctorSearchQuery {
  const { currentCountry, patientType, providerFilter, serverFilter } = choice;
  const all = { ...fields, ...(patientType ? { patientType } : {}), ...(providerFilter ? { providerFilter } : {}) };
  const given = Object.entries(all).filter(([, value]) => value !== undefined);
  return plainCopy({ ...serverFilter, location: currentCountry?.value ?? null, ...Object.fromEntries(given) });
}

export const doctorQuery = (choice: SearchChoice): DoctorSearchQuery =>
  queryOf(choice, {
    name: choice.searchText.trim() || undefined,
    specialty: chosen(choice.doctorSpecialty),
    language: chosen(choice.doctorLanguage),
    city: chosen(choice.doctorCity),
    voucher: chosen(choice.doctorVoucher),
    doctorVideoCalendar: choice.doctorVideoCalendar || undefined,
    sort: choice.searchOrder?.value,
  });

/** Clinics are narrowed by their place only. */
export const clinicQuery = (choice: SearchChoice): DoctorSearchQuery =>
  queryOf(choice, { city: chosen(choice.doctorCity) });
