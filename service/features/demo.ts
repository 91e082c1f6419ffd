import { readFile } from 'node:fs/promises';
import { demoLinks } from '../demo/links';
import { addDemoPatient } from '../demo/patient';
import { inLanguage, text } from '../demo/texts';
import { showMore } from '../demo/visitor';
import { languageOf, pageLanguage, rememberLanguage } from '../http/languages';
import { signIn } from '../http/visitor';
import { escaped, sendPage, smallPage } from '../site/document';
import { handOverPage } from '../site/hand-over';
import type { Feature } from '.';
import { isPhone } from './pages';

const LINKS = text('Links to try', 'Links zum Ausprobieren', 'Връзки за опитване');

/** A new patient with some years of records, signed in at once. */
export const demo: Feature = (app, world) => {
  app.get<{ Querystring: { language?: string } }>('/demo', (request, reply) => {
    const language = pageLanguage(request.query.language) ?? languageOf(request);
    const { patient, securityKey } = addDemoPatient(world, language);
    showMore(patient);
    const session = signIn(reply, world, patient);
    rememberLanguage(reply, language);
    const target = isPhone(request) ? '/m/' : '/m/?desktop=1';
    return sendPage(reply, handOverPage(patient, session, securityKey, target));
  });

  app.get('/demo/links', (request, reply) => {
    const language = languageOf(request);
    const items = demoLinks(world, language).map(
      ({ title, address }) => `<li><a href="${escaped(address)}">${escaped(inLanguage(title, language))}</a></li>`,
    );
    const body = `<ul class="rows">${items.join('')}</ul>`;
    return sendPage(reply, smallPage({ language, title: inLanguage(LINKS, language), body }));
  });

  // The sign-in page as the phone's application opens it for a link.
  app.get('/m/phone.html', async (request, reply) => {
    const { body } = await app.inject(`/m/login.${languageOf(request)}.html`);
    const page = body.replace('<div id="app">', (start) => `<script src="/demo/phone.js"></script>${start}`);
    return sendPage(reply, page);
  });
  app.get('/demo/phone.js', async (_request, reply) => {
    const script = await readFile(new URL('../demo/phone.js', import.meta.url));
    return reply.type('text/javascript; charset=utf-8').send(script);
  });
};
