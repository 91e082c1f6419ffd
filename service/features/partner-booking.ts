import { Refusal } from '../http/refusal';
import { newId } from '../world';
import type { Feature } from '.';

const FIRST_PAGE = 'search/doctors';

const pathOf = (name: string): string => `/${name.replace(/^\//, '') || FIRST_PAGE}`;

/** The way to the booking partner. The partner here lies on the service's own site and knows its sessions. */
export const partnerBooking: Feature = (app) => {
  app.get<{ Querystring: { param?: string } }>('/ordavio-redirect', ({ query }, reply) => {
    // The text comes as it is, and a plus in an address stands for a blank.
    const text = Buffer.from((query.param ?? '').replaceAll(' ', '+'), 'base64').toString();
    const wanted = new URLSearchParams(text);
    const url = wanted.get('ordavioUrl');
    if (url && !/^https?:\/\//i.test(url)) throw new Refusal(400, 'This is no address of the partner.');
    // The address of this page holds the patient's key.
    reply.header('Referrer-Policy', 'no-referrer');
    return reply.redirect(url ?? pathOf(wanted.get('ordavioPath') ?? wanted.get('page') ?? ''));
  });

  app.post<{ Body: { getOrdavioUrl?: boolean; page?: string } }>('/api/v1/generateOrdavioKey', (request) => {
    const { getOrdavioUrl, page = '' } = request.body;
    return getOrdavioUrl ? { ordavioUrl: `http://${request.host}${pathOf(page)}` } : { vemora: newId() };
  });
};
