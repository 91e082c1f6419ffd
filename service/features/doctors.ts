/*
 * Looks up doctors by code, clinic or id, and links patients with them. Doctors come from the demo
 * directory, while connections belong to a patient and are narrowed to one family member through
 * `childOf`. The route for codes joins both sources: it answers with an accepted connection if
 * there is one, and otherwise with the directory's entry.
 */
import type { DirectoryDoctor } from '../../src/doctors';
import { directory } from '../demo/directory';
import { reviewsIn } from '../demo/reviews';
import { connect, connectionWith, doctorsOf } from '../doctors/connections';
import { isPrepared } from '../doctors/prepared';
import type { Fields } from '../entities/fields';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import type { Patient, Person } from '../world';
import type { Feature } from '.';

const ACCEPTED = 2;

/** Returns the id of the family member whom the request is about, or `undefined` for the account holder. */
const childOf = ({ patient, person }: { patient: Patient; person: Person }) =>
  person === patient ? undefined : person.id;

/** Routes that find doctors by code or clinic and connect patients with them. */
export const doctors: Feature = (app) => {
  app.get<{ Params: { code: string } }>('/api/v1/findDoctor/:code', (request): DirectoryDoctor | object => {
    const doctor = directory.get(request.params.code.trim().toUpperCase());
    if (!doctor) throw new Refusal(404, 'There is no such doctor.');
    const connectedShare = connectionWith(request.patient, doctor.doctorId, childOf(request));
    // A connection without an associated doctor has the status `undefined`, so it counts as not
    // connected, just like one that `isPrepared` reports.
    const isConnected = connectedShare?.associatedDoctor?.status === ACCEPTED && !isPrepared(connectedShare);
    return isConnected ? { connectedShare } : doctor;
  });
  // If `connectionWith` returns `undefined`, JSON leaves the field out and the reply is `{}`.
  app.post<{ Body: { doctorId?: string } }>('/api/v1/getShareByDoctor/', (request) => ({
    share: connectionWith(request.patient, request.body.doctorId, childOf(request)),
  }));
  app.post<{ Body: Fields }>('/api/v1/connectDoctorForShare', ({ body, patient }) => connect(patient, body));
  app.get<{ Params: { hospitalId: string; protocol?: string } }>(
    '/api/v1/hospitalDoctors/:hospitalId/:protocol?',
    (request) => {
      const { hospitalId, protocol = '' } = request.params;
      return doctorsOf(request.patient, hospitalId, protocol, childOf(request));
    },
  );
  app.get<{ Params: { doctorId: string } }>('/api/v1/doctorRatings/:doctorId', (request) => {
    // The directory is keyed by code, so finding an id takes a walk through its values.
    const doctor = [...directory.values()].find(({ doctorId }) => doctorId === request.params.doctorId);
    // An unknown doctor and a score of 0 both give an empty list. Otherwise the reviews depend on
    // the language alone.
    return doctor?.ratingScore ? reviewsIn(languageOf(request)) : [];
  });
};
