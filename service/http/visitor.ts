import cookies from '@fastify/cookie';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { areKeysOfOnePair } from '../keys';
import type { Entity, Patient, Person, World } from '../world';
import { Refusal } from './refusal';

declare module 'fastify' {
  interface FastifyRequest {
    /** who is signed in, if anybody */
    readonly visitor: Patient | undefined;
    /** who is signed in; nobody ends the request with 401 */
    readonly patient: Patient;
    /** whose health the request is about: the patient, or the family member that the application shows */
    readonly person: Person;
  }
}

/** as `dataVisibilityType` */
const OF_PERIOD = 2;
const NO_RECORDS = 3;
const DAY = 86_400_000;

/** Browsers send a cookie to all ports of a machine. Two services side by side would sign each other's patients out. */
export const sessionCookie = ({ port }: FastifyRequest): string => `vemora-${port}`;
export const LANGUAGE_COOKIE = 'language';

const header = (request: FastifyRequest, name: string): string | undefined => {
  const value = request.headers[name];
  return typeof value === 'string' && value !== '' ? value : undefined;
};

export const sessionOf = (request: FastifyRequest): string | undefined =>
  header(request, 'x-vemora-session') ?? request.cookies[sessionCookie(request)];

export function recognizeVisitors(app: FastifyInstance, world: World): void {
  app.register(cookies);
  app.decorateRequest('visitor', {
    getter(this: FastifyRequest) {
      return openedShare(this) ? undefined : world.sessions.get(sessionOf(this) ?? '');
    },
  });
  app.decorateRequest('patient', {
    getter(this: FastifyRequest) {
      requireSignIn(this);
      return this.visitor!;
    },
  });
  app.decorateRequest('person', {
    getter(this: FastifyRequest) {
      const shared = this.method === 'GET' && sharedRecords(world, this);
      if (shared) return shared;
      const member = header(this, 'x-vemora-profile');
      if (!member || member === this.patient.id) return this.patient;
      const person = this.patient.family.get(member);
      if (!person) throw new Refusal(404, 'This person is not in your family.');
      return person;
    },
  });
}

/** The records that the link of a share opens for reading, without an account. */
export function sharedRecords(
  world: World,
  request: FastifyRequest,
  shareId = openedShare(request),
): Person | undefined {
  const shared = shareId ? world.shared(shareId) : undefined;
  return shared && isShown(request, shared.share) ? ofPeriod(shared.person, shared.share) : undefined;
}

/** Id of the share whose link the page has opened, if any. Whoever is signed in there is nobody to the service: their own
 *  records would be shown in place of these. */
const openedShare = ({ query, url }: FastifyRequest): string | undefined =>
  url.startsWith('/api/') ? (query as { shareId?: string }).shareId : undefined;

/** The patient has chosen what the link of a share shows: their profile, their records, both or neither. Goes by the route: an
 *  address can be written in several ways, such as "%70rofile". */
const isShown = ({ routeOptions }: FastifyRequest, { dataVisibilityType, profileVisible }: Entity): boolean =>
  /^\/api\/v1\/profile\b/.test(routeOptions.url!) ? Boolean(profileVisible) : dataVisibilityType !== NO_RECORDS;

/** A share may be for the records of some days only: from the first to the last one, of which one may be open. */
function ofPeriod(person: Person, { dataVisibilityType, startDate, endDate }: Entity): Person {
  if (dataVisibilityType !== OF_PERIOD) return person;
  const [first, last] = [startDate ? timeOf(startDate) : 0, endDate ? timeOf(endDate) + DAY : Number.POSITIVE_INFINITY];
  const isShared = ({ date, dateCreated }: Entity) => {
    const time = timeOf(date ?? dateCreated);
    return time >= first && time < last;
  };
  // What stands in the profile has a choice of its own.
  const records = (kind: string) => (kind === 'profile' ? person.records(kind) : person.records(kind).filter(isShared));
  return Object.create(person, { records: { value: records } });
}

const timeOf = (date: unknown) => Date.parse(String(date));

export function requireSignIn({ visitor }: FastifyRequest): void {
  if (!visitor) throw new Refusal(401, 'Please sign in.');
}

/** Secured records open only with the private key that belongs to the patient's public one. */
export function requireKey(request: FastifyRequest): void {
  const key = header(request, 'x-vemora-user-key') ?? '';
  if (!areKeysOfOnePair(key, request.patient.publicKey ?? ''))
    throw new Refusal(400, 'Your private key is missing or is not the right one.');
}

/** Opens a session: browsers keep its cookie, the native shell the header. */
export function signIn(reply: FastifyReply, world: World, patient: Patient): string {
  const token = world.signIn(patient);
  setSessionCookie(reply, token);
  reply.header('X-Vemora-Session', token);
  return token;
}

export function setSessionCookie(reply: FastifyReply, token: string): void {
  reply.setCookie(sessionCookie(reply.request), token, { path: '/', httpOnly: true, sameSite: 'lax' });
}

export function signOut(request: FastifyRequest, reply: FastifyReply, world: World): void {
  world.sessions.delete(sessionOf(request) ?? '');
  reply.clearCookie(sessionCookie(request), { path: '/' });
}
