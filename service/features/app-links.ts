import type { ThreadMessage } from '../../src/messages';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { requireKey } from '../http/visitor';
import { type CaseData, newCase } from '../messages/cases';
import { letDoctorAnswer } from '../messages/doctor';
import type { Feature } from '.';

/** Actions that a link can ask the application for. Each one is put into a cookie, where the application finds it. */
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

/** Deep links that doctors, clinics and partners give to patients, and the requests that the application sends after
 *  such a link was opened. */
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

  // Creates a case from a campaign for skin checks. Such a case is free and always goes to the same specialty.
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
