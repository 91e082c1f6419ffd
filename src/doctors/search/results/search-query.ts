import { plainCopy } from '../../../toolkit';
import type { DoctorSearchQuery } from '../../model/directory-search';
import type { SpecialtyCode } from '../../model/doctor-parts';
import { ALL, type Option, type SearchOrder } from '../model/search-filter';

/** Everything that the queries for doctors and clinics are made from: the filters that the patient has chosen, and
 *  fields that the application adds itself, such as those from the patient's profile. */
export interface SearchChoice {
  searchText: string;
  currentCountry?: Option;
  doctorCity?: Option;
  doctorSpecialty?: Option<SpecialtyCode>;
  doctorLanguage?: Option;
  doctorVoucher?: Option;
  doctorVideoCalendar: boolean;
  searchOrder?: Option<SearchOrder>;
  /** from the patient's profile */
  patientType?: unknown;
  /** Limits the search to certain doctors, such as those of certain specialties. This limit comes from the patient's
   *  profile. It can also contain the state in which the patient lives, such as Texas, because each doctor is licensed
   *  for one state. */
  providerFilter?: object;
  /** fields for every query, given by the code that opened the search */
  serverFilter?: object;
}

const chosen = <Value>(option?: Option<Value>): Value | undefined =>
  option?.value === ALL || !option?.value ? undefined : option.value;

/** Returns a query without undefined fields. Keep the order of the fields, because the usage statistics use their
 *  joined names as a label. */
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

/** Returns the query for clinics. Apart from the country and the city, the patient's choices don't apply to clinics. */
export const clinicQuery = (choice: SearchChoice): DoctorSearchQuery =>
  queryOf(choice, { city: chosen(choice.doctorCity) });
