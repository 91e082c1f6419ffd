import type { FastifyRequest } from 'fastify';
import { BOOKING_SITE } from '../demo/directory-doctors';
import { inLanguage } from '../demo/texts';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { siteAddress } from '../http/site-address';
import { timeZoneOf } from '../http/time-zone';
import { confirm, confirmedBy, describe, EXPIRED, offering } from '../partner/confirmations';
import { partnerOf, SIGN_IN_PATH } from '../partner/partner';
import { payAddress } from '../partner/pay-address';
import type { Patient, World } from '../world';
import type { Feature } from '.';

interface ByLink {
  Params: { country: string; code: string };
}

/** Returns an address of the booking partner. With `patient`, the address contains a key that signs the patient in
 *  there once. */
function partnerAddress(world: World, { hostname }: FastifyRequest, path: string, patient?: Patient): string {
  // Joined as text: `new URL(path, site)` would send the key to another host if `path` is "https://elsewhere.example".
  const address = new URL(`http://${hostname}:${partnerOf(world).port}/${path.replace(/^\/+/, '')}`);
  if (patient) address.searchParams.set('vemora', partnerOf(world).keyFor(patient));
  return address.href;
}

/** Routes that redirect to the booking partner, and routes for the links with which patients confirm an appointment. */
export const partnerBooking: Feature = (app, world) => {
  const payUrlOf = (request: FastifyRequest, code: string): string | undefined => {
    const booked = confirmedBy(request.patient, code);
    return booked && payAddress(world, request, siteAddress(request), request.patient, booked);
  };

  app.get<{ Querystring: { param?: string; 'x-vemora-session'?: string } }>('/ordavio-redirect', (request, reply) => {
    const { param = '', 'x-vemora-session': session } = request.query;
    // The Base64 text isn't URL-encoded, so each "+" in it arrives as a blank.
    const wanted = new URLSearchParams(Buffer.from(param.replaceAll(' ', '+'), 'base64').toString());
    const url = wanted.get('ordavioUrl');
    if (url && !url.startsWith(`${BOOKING_SITE}/`)) throw new Refusal(400, 'This is no address of the partner.');
    const path = url?.slice(BOOKING_SITE.length) ?? wanted.get('ordavioPath') ?? wanted.get('page') ?? '';
    const patient = request.visitor ?? world.sessions.get(session ?? '');
    // Hides the address of this page from the partner, because it contains the patient's session.
    reply.header('Referrer-Policy', 'no-referrer');
    return reply.redirect(partnerAddress(world, request, path, patient));
  });

  for (const address of [SIGN_IN_PATH, `${SIGN_IN_PATH}/*`])
    app.get(address, (request, reply) => {
      if (!request.visitor) return reply.redirect('/m-login/');
      return reply.redirect(partnerAddress(world, request, request.url.slice(SIGN_IN_PATH.length), request.visitor));
    });

  app.get<ByLink>('/api/v1/getOrdavioAppointmentInfo/:country/:code', (request, reply) => {
    const { params, patient } = request;
    const doctor = offering(params.code);
    if (!doctor) return reply.code(400).send({ errorMessage: inLanguage(EXPIRED, languageOf(request)) });
    const info = describe(patient, params.code, doctor, timeZoneOf(request));
    const payUrl = payUrlOf(request, params.code);
    if (info.confirmed && !payUrl) return reply.code(400).send({ errorCode: 'ALREADY_CONFIRMED', appointment: info });
    return { ...info, payUrl };
  });
  app.post<ByLink>('/api/v1/confirmOrdavioAppointment/:country/:code', (request) => {
    const doctor = offering(request.params.code);
    if (!doctor) throw new Refusal(400, inLanguage(EXPIRED, languageOf(request)));
    confirm(request.patient, request.params.code, doctor);
    return { payUrl: payUrlOf(request, request.params.code) };
  });

  app.post<{ Body: { getOrdavioUrl?: boolean; page?: string } }>('/api/v1/generateOrdavioKey', (request) => {
    const { getOrdavioUrl, page = '' } = request.body;
    return getOrdavioUrl
      ? { ordavioUrl: partnerAddress(world, request, page, request.patient) }
      : { vemora: partnerOf(world).keyFor(request.patient) };
  });
};
