import type { DirectoryDoctor, DoctorSearchQuery, DoctorSearchReply, PatientLocationData } from '../../src/doctors';
import { directory } from '../demo/directory';
import { tagsOfDoctors } from '../demo/directory-doctors';
import { multilingual, text } from '../demo/texts';

const PAGE = 20;

/** What a patient's profile narrows every search to. */
interface ProviderFilter {
  specialties?: unknown[];
  /** values of property tags by the name of their list */
  tags?: Record<string, unknown[]>;
}

/** Records hold codes as numbers or as texts. */
const has = (codes: unknown[] = [], code: unknown) => codes.some((entry) => String(entry) === String(code));

/** Places are known by their English names. */
const cityOf = ({ cityName = '' }: DirectoryDoctor) => /en: (.*)/.exec(cityName)?.[1]?.toLowerCase();

const plain = (name: string) => name.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** Whether a doctor fits one field of a query that has a value. */
const tests: Partial<Record<string, (doctor: DirectoryDoctor, value: never) => boolean>> = {
  location: ({ location }, value: string) => location === value,
  // "petr iv" finds Ivan Petrov, in each of the languages.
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
  // It pays doctors. A clinic is found all the same.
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

/** A doctor who shows patients nobody else, and belongs to no group. */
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

/** What the directory has in each country, within a clinic's own group if one is named. */
export function locationData(countryCode: string, groupCode?: string): PatientLocationData {
  const doctors = [...directory.values()].filter(({ assets }) => !groupCode || assets?.groupCode === groupCode);
  const countries = [...new Set(doctors.flatMap(({ location }) => location ?? []))];
  return {
    // A clinic's patients look where the clinic is, wherever they live.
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
