import { addDemoPatient } from '../demo/patient';
import { languageOf, pageLanguage, rememberLanguage } from '../http/languages';
import { signIn } from '../http/visitor';
import { handOverPage } from '../site/hand-over';
import type { Feature } from '.';
import { isPhone } from './pages';

/** A new patient with some years of records, signed in at once. */
export const demo: Feature = (app, world) => {
  app.get<{ Querystring: { language?: string } }>('/demo', (request, reply) => {
    const language = pageLanguage(request.query.language) ?? languageOf(request);
    const { patient, securityKey } = addDemoPatient(world, language);
    const session = signIn(reply, world, patient);
    rememberLanguage(reply, language);
    const target = isPhone(request) ? '/m/' : '/m/?desktop=1';
    return reply.type('text/html; charset=utf-8').send(handOverPage(patient, session, securityKey, target));
  });
};
