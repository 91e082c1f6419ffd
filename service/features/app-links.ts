import type { ThreadMessage } from '../../src/messages';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { requireKey } from '../http/visitor';
import { type CaseData, newCase } from '../messages/cases';
import { letDoctorAnswer } from '../messages/doctor';
import type { Feature } from '.';

/** Requests that the page finds in a cookie of their name. */
const REQUESTS = [
  'add-voucher',
  'code-connect',
  'custom-request',
  'email-verified',
  'form-type',
  'join-group',
  'new-case',
  'open-share',
  'open-unread-messages',
];

const HOME = '/m/';

interface DoctorLink {
  Params: { code: string };
  Querystring: { appointment_id?: string; subView?: string };
}

type CampaignCase = CaseData & Pick<ThreadMessage, 'images'> & { messageText?: string };

/** Links that doctors, clinics and partners hand to patients, and what the application asks because of them. */
export const appLinks: Feature = (app) => {
  for (const name of REQUESTS)
    app.get<{ Params: { '*': string } }>(`/app-request/${name}/*`, ({ params }, reply) =>
      reply.setCookie(`appRequest-${name}`, params['*'], { path: '/' }).redirect(HOME),
    );

  app.get<DoctorLink>('/viewdoctor/:issuer/:code', ({ params, query }, reply) => {
    const cookies = { viewDoctorCode: params.code, viewAppointmentId: query.appointment_id, subView: query.subView };
    for (const [name, value] of Object.entries(cookies)) if (value) reply.setCookie(name, value, { path: '/' });
    return reply.redirect(HOME);
  });

  // Cases of a campaign cost nothing, and have a specialty of their own.
  app.post<{ Body: { caseData: CampaignCase } }>('/api/v1/campaign/skin-check', (request) => {
    requireKey(request);
    const { messageText: message = '', images, ...caseData } = request.body.caseData;
    const conversation = newCase(request.patient, { ...caseData, specialty: 4, isFreeCase: true });
    const written = conversation.addOwn({ message, ...(images?.length && { images }), isVemoraRequest: true });
    letDoctorAnswer(conversation, written);
    return { share: conversation.share };
  });

  app.post<{ Body: { site?: string } }>('/api/v1/checkOrdavioApp', ({ body }) => {
    if (!body.site) throw new Refusal(400, 'There is no account to link.');
    return { ...body, isLinkedUser: false };
  });
  app.post<{ Body: { ordavio?: { site?: string } } }>('/api/v1/linkOrdavio', ({ body, patient }) => {
    const profiles = collection(patient, 'profile');
    const [profile] = profiles.records;
    if (!profile || !body.ordavio?.site) throw new Refusal(400, 'There is no account to link.');
    const { ordavio = [] } = profile as { ordavio?: object[] };
    profiles.update(profile, { ordavio: [...ordavio, body.ordavio] });
    return {};
  });
  app.post('/api/v1/dismissOrdavio', () => ({}));
};
