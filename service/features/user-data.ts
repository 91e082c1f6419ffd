import { randomBytes } from 'node:crypto';
import { emptyProfile, newSettings } from '../accounts';
import { collection } from '../entities/kinds';
import { pageLanguage } from '../http/languages';
import { pathValues } from '../http/path-values';
import { Refusal } from '../http/refusal';
import { timeZoneOf } from '../http/time-zone';
import { sessionOf, signIn } from '../http/visitor';
import { userData } from '../user-data';
import { Patient, type World } from '../world';
import type { Feature } from '.';

/** User without an account. The first request contains only `language`, and creates the user. */
interface AnonymousUser {
  id?: string;
  anonymousPass?: string;
  language?: string;
}

/**
 * The random pass is what the device must send back later, together with the id, to be recognized
 * by `knownAnonymous`. The profile is added before the patient joins the world, so no patient from
 * here lacks one.
 */
function newAnonymous(world: World, language?: string, termsAccepted = false): Patient {
  const patient = new Patient();
  patient.provider = 'anonymous';
  patient.anonymousPass = randomBytes(16).toString('hex');
  patient.language = pageLanguage(language) ?? 'en';
  patient.termsAccepted = termsAccepted;
  patient.customData = newSettings();
  collection(patient, 'profile').add(emptyProfile(patient));
  return world.add(patient);
}

function knownAnonymous(world: World, { id = '', anonymousPass }: AnonymousUser): Patient {
  const patient = world.patients.get(id);
  // The first test covers both an unknown id and a patient without a pass. Without it, a missing
  // pass in the request would equal the missing pass of such a patient, as both are `undefined`.
  if (!patient?.anonymousPass || patient.anonymousPass !== anonymousPass) throw new Refusal(401, 'Please sign in.');
  return patient;
}

export const userDataRoutes: Feature = (app, world) => {
  app.get('/user-data', (request, reply) => {
    request.patient.timeZone = timeZoneOf(request);
    const data = userData(request.patient);
    reply.header('X-Vemora-Session', sessionOf(request));
    return data;
  });

  app.get<{ Querystring: { userAccepted?: string } }>('/user-data-mobile/*', (request, reply) => {
    // The second value in the path is the user's record. Only a record without `id` creates a
    // patient; an empty `id` is looked up like any other.
    const record = pathValues(request.raw.url!)[1] as AnonymousUser;
    const patient =
      record.id === undefined
        ? newAnonymous(world, record.language, request.query.userAccepted === 'true')
        : knownAnonymous(world, record);
    // The session is also returned in the body, next to the user data.
    const sessionCookie = signIn(reply, world, patient);
    return { ...userData(patient), sessionCookie };
  });
};
