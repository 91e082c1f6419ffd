import type { DirectoryDoctor, DoctorSearchQuery, DoctorSearchReply, PatientLocationData } from '../../src/doctors';
import { directory } from '../demo/directory';
import { tagsOfDoctors } from '../demo/directory-doctors';
import { multilingual, text } from '../demo/texts';

const PAGE = 20;

/** Restrictions on the doctors that a search can find. They come from the patient's profile, and apply to every
 *  search. */
interface ProviderFilter {
  specialties?: unknown[];
  /** Tags that a doctor must have, such as the US state in which they may work. Each key is the name of a list of tags,
   *  and its value contains the accepted tags of that list. A doctor is found only if they have at least one accepted
   *  tag from every list. */
  tags?: Record<string, unknown[]>;
}

/** Compares codes as texts, because records contain them as numbers or as texts. */
const has = (codes: unknown[] = [], code: unknown) => codes.some((entry) => String(entry) === String(code));

/** Returns the English name of a doctor's city in lower case, which serves as the city's code. */
const cityOf = ({ cityName = '' }: DirectoryDoctor) => /en: (.*)/.exec(cityName)?.[1]?.toLowerCase();

const plain = (name: string) => name.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** Tests for the fields of a query. Each returns whether a doctor matches the field's value. */
const tests: Partial<Record<string, (doctor: DirectoryDoctor, value: never) => boolean>> = {
  location: ({ location }, value: string) => location === value,
  // `name` has a line for each language. Each typed part must begin a word of the same line: "petr iv" finds Ivan
  // Petrov.
  name: ({ name }, value: string) =>
    name.split('\n').some((line) => {
      const words = plain(line.replace(/^\w\w: /, '')).split(/[\s-]+/);
      return plain(value)
        .split(/[\s-]+/)
        .every((part) => words.some((word) => word.startsWith(part)));
    }),
  specialty: ({ specialty }, value) => has(specialty, value),
  language: ({ languages }, value) => has(languages, value),
  city: (doctor, value: string) => cityOf(doctor) === value,
  // Clinics accept no vouchers. They match nevertheless, because patients with a voucher also search for clinics.
  voucher: ({ acceptedVouchers = [], isHospital }, value: string) =>
    isHospital || acceptedVouchers.some(({ voucher_policy }) => voucher_policy === value),
  doctorVideoCalendar: ({ patientSetting }) => Boolean(patientSetting?.hasVideoCalendar),
  doctorType: ({ isHospital }, value: string) => Boolean(isHospital) === (value === 'hospital'),
  providerFilter: ({ doctorId, specialty = [] }, filter: ProviderFilter) =>
    (!filter.specialties?.length || specialty.some((code) => has(filter.specialties, code))) &&
    Object.entries(filter.tags ?? {}).every(([list, values]) =>
      values.some((value) => has(tagsOfDoctors.get(doctorId)?.[list], value)),
    ),
  protocol: ({ protocols }, value) => has(protocols, value),
  groupCode: ({ assets }, value: string) => assets?.groupCode === value,
};

/** Returns whether a search leaves out a doctor. A query with a `doctorId` finds only the doctor with this id, unless
 *  it also has a `groupCode`. */
const isOther = ({ doctorId }: DirectoryDoctor, query: DoctorSearchQuery) =>
  Boolean(query.doctorId) && !query.groupCode && doctorId !== query.doctorId;

const rank: Record<string, (doctor: DirectoryDoctor) => number> = {
  newest: ({ doctorId }) => Number.parseInt(doctorId.slice(-8), 16),
  rating: ({ ratingScore }) => ratingScore?.avg ?? 0,
};

export function searchDirectory(query: DoctorSearchQuery): DoctorSearchReply {
  const conditions = Object.entries(query).filter(([, value]) => value !== null && value !== '' && value !== undefined);
  const found = [...directory.values()].filter(
    (doctor) =>
      !isOther(doctor, query) && conditions.every(([name, value]) => tests[name]?.(doctor, value as never) ?? true),
  );
  const order = rank[query.sort ?? 'rating'] ?? rank.rating!;
  const sorted = found.sort((a, b) => order(b) - order(a)).map((doctorData) => ({ doctorData }));
  const { doctorData: last } = (query.lastItem ?? {}) as { doctorData?: DirectoryDoctor };
  const start = last ? sorted.findIndex(({ doctorData }) => doctorData.doctorId === last.doctorId) + 1 : 0;
  return { items: sorted.slice(start, start + PAGE), hasMore: sorted.length > start + PAGE };
}

/** Returns the countries of the directory with their specialties and cities. With `groupCode`, only the doctors of that
 *  clinic count. */
export function locationData(countryCode: string, groupCode?: string): PatientLocationData {
  const doctors = [...directory.values()].filter(({ assets }) => !groupCode || assets?.groupCode === groupCode);
  const countries = [...new Set(doctors.flatMap(({ location }) => location ?? []))];
  return {
    // Patients of a clinic search in the clinic's country, even if they live elsewhere.
    countryCode: groupCode && !countries.includes(countryCode) ? (countries[0] ?? '') : countryCode,
    locationItems: countries.map((country) => {
      const there = doctors.filter(({ location }) => location === country);
      const cities = new Map(there.map((doctor) => [cityOf(doctor)!, doctor.cityName ?? multilingual(text(''))]));
      return {
        countryCode: country,
        data: {
          specialties: [...new Set(there.flatMap(({ specialty = [] }) => specialty))],
          cities: [...cities].map(([code, name]) => ({ code, name })),
        },
      };
    }),
  };
}
