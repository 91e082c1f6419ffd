import cookies from '@fastify/cookie';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { areKeysOfOnePair } from '../keys';
import type { Entity, Patient, Person, World } from '../world';
import { Refusal } from './refusal';

declare module 'fastify' {
  interface FastifyRequest {
    /** patient who is signed in, if any */
    readonly visitor: Patient | undefined;
    /** patient who is signed in. If nobody is signed in, reading this field ends the request with 401 */
    readonly patient: Patient;
    /** person whose health the request is about: the patient, or the family member that the application shows */
    readonly person: Person;
  }
}

/** Values of a share's `dataVisibilityType`: it includes only records of a certain period, or no records at all. */
const OF_PERIOD = 2;
const NO_RECORDS = 3;
const DAY = 86_400_000;

/** The port keeps two services on one machine apart, because browsers send cookies to all ports. */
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
      // Signed-in patients who open somebody's link to shared records count as signed out. Otherwise, they would see
      // their own records there.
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

/** Returns the person whose records a link shares, with only the shared records. */
export function sharedRecords(
  world: World,
  request: FastifyRequest,
  shareId = openedShare(request),
): Person | undefined {
  const shared = shareId ? world.shared(shareId) : undefined;
  return shared && isShown(request, shared.share) ? ofPeriod(shared.person, shared.share) : undefined;
}

/** Returns the id of the opened link to shared records. Outside "/api/", `shareId` names a conversation. */
const openedShare = ({ query, url }: FastifyRequest): string | undefined =>
  url.startsWith('/api/') ? (query as { shareId?: string }).shareId : undefined;

/** Returns whether a visitor who has opened a link to shared records may see what they request. The profile and the
 *  other records are shared separately. */
const isShown = ({ routeOptions }: FastifyRequest, { dataVisibilityType, profileVisible }: Entity): boolean =>
  // Checks the route that the request has reached, and not the text of its address. "/%70rofile" is another spelling of
  // "/profile", so a check of the text could show a profile that isn't shared.
  /^\/api\/v1\/profile\b/.test(routeOptions.url!) ? Boolean(profileVisible) : dataVisibilityType !== NO_RECORDS;

/** Leaves out the records from outside the shared days. */
function ofPeriod(person: Person, { dataVisibilityType, startDate, endDate }: Entity): Person {
  if (dataVisibilityType !== OF_PERIOD) return person;
  const [first, last] = [startDate ? timeOf(startDate) : 0, endDate ? timeOf(endDate) + DAY : Number.POSITIVE_INFINITY];
  const isShared = ({ date, dateCreated }: Entity) => {
    const time = timeOf(date ?? dateCreated);
    return time >= first && time < last;
  };
  // The profile isn't limited to the shared days, because the patient shares it by a separate setting.
  const records = (kind: string) => (kind === 'profile' ? person.records(kind) : person.records(kind).filter(isShared));
  return Object.create(person, { records: { value: records } });
}

const timeOf = (date: unknown) => Date.parse(String(date));

export function requireSignIn({ visitor }: FastifyRequest): void {
  if (!visitor) throw new Refusal(401, 'Please sign in.');
}

/** Ends the request with an error if it lacks the private key that matches the patient's public one. Requests for
 *  secured records need this key. */
export function requireKey(request: FastifyRequest): void {
  const key = header(request, 'x-vemora-user-key') ?? '';
  if (!areKeysOfOnePair(key, request.patient.publicKey ?? ''))
    throw new Refusal(400, 'Your private key is missing or is not the right one.');
}

/** Opens a session and returns its token. Browsers keep the token in a cookie, the native shell takes it from the
 *  header. */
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
