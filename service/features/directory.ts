/*
 * Answers searches for doctors and remembers in memory which country a patient saved, which the
 * location route reads on later requests.
 */
import type { DoctorSearchQuery } from '../../src/doctors';
import { locationData, searchDirectory } from '../doctors/search';
import type { Patient } from '../world';
import type { Feature } from '.';

/** country that each patient has chosen for the search for doctors */
const countries = new WeakMap<Patient, string>();

export const directory: Feature = (app) => {
  // After a patient has saved "de", a request with `countryCode=at` still gets "de". With neither
  // value, "bg" is used.
  app.get<{ Querystring: { countryCode?: string; groupCode?: string } }>(
    '/api/v1/verifiedDoctorsData',
    ({ patient, query }) => locationData(countries.get(patient) ?? query.countryCode ?? 'bg', query.groupCode),
  );
  app.post<{ Body: DoctorSearchQuery }>('/api/v1/searchDoctors', ({ body }) => searchDirectory(body));
  app.post<{ Body: { countryCode: string } }>('/api/v1/savePatientLocation', ({ body, patient }) => {
    countries.set(patient, body.countryCode);
    return {};
  });
};
