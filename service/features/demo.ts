/*
 * Lets people try the application with invented patients. `/demo` and each opened link create a
 * patient of their own, so visitors don't change each other's records. The handlers then delete
 * the request cookies of earlier links and send a page that leads to the target. For patients,
 * that page comes with a new session; for newcomers, the browser is signed out first.
 */
import { readFile } from 'node:fs/promises';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { demoLinks } from '../demo/links';
import { addDemoPatient } from '../demo/patient';
import { inLanguage, text } from '../demo/texts';
import { showMore } from '../demo/visitor';
import { welcome } from '../demo/welcome';
import { languageOf, pageLanguage, rememberLanguage } from '../http/languages';
import { Refusal } from '../http/refusal';
import { signIn, signOut } from '../http/visitor';
import { sendPage, smallPage } from '../site/document';
import { freshStart, handOverPage } from '../site/hand-over';
import type { Feature } from '.';

const LINKS = text('Links to try', 'Links zum Ausprobieren', 'Връзки за опитване');
const words = {
  newcomers: text(
    'For people who aren’t signed in',
    'Für Menschen, die nicht angemeldet sind',
    'За хора, които не са влезли в профила си',
  ),
  patients: text('For patients', 'Für Patientinnen und Patienten', 'За пациенти'),
  hint: text(
    'Each link begins anew, with a demo patient of its own.',
    'Jeder Link beginnt von vorn, mit einer eigenen Demo-Patientin.',
    'Всяка връзка започва отначало, с отделна демо пациентка.',
  ),
};

/** Cookies that tell the application what to open. Those of earlier links must be deleted. */
const REQUEST = /^(appRequest-.*|viewDoctorCode|viewAppointmentId|subView)$/;

/** Routes of the demo: `/demo` signs in a new patient with some years of records, `/demo/links` lists example links. */
export const demo: Feature = (app, world) => {
  const newPatient = (language: string) => {
    const made = addDemoPatient(world, language);
    showMore(made.patient);
    return made;
  };
  const forgetRequests = ({ cookies }: FastifyRequest, reply: FastifyReply) => {
    // The path must be the one with which the cookies were set, because a browser treats a cookie
    // with another path as a different one and would keep the old request.
    for (const name of Object.keys(cookies)) if (REQUEST.test(name)) reply.clearCookie(name, { path: '/' });
  };

  app.get<{ Querystring: { language?: string } }>('/demo', (request, reply) => {
    // A usable language in the address wins over the one found for the request. It is also stored
    // in a cookie below, so later pages keep it.
    const language = pageLanguage(request.query.language) ?? languageOf(request);
    const { patient, securityKey } = newPatient(language);
    welcome(patient);
    forgetRequests(request, reply);
    const session = signIn(reply, world, patient);
    rememberLanguage(reply, language);
    // "/" is the start page both in a browser and in the phone's application.
    return sendPage(reply, handOverPage(patient, session, securityKey, '/'));
  });

  app.get('/demo/links', (request, reply) => {
    const language = languageOf(request);
    const list = (isForPatients: boolean) => {
      // `Boolean` turns a missing flag into `false`. Without it, such a link would be in neither
      // list, because `undefined` equals neither `true` nor `false`.
      const links = Object.entries(demoLinks).filter(([, link]) => Boolean(link.isForPatients) === isForPatients);
      const rows = links.map(
        ([id, { title }]) => `<li><a href="/demo/links/${id}">${inLanguage(title, language)}</a></li>`,
      );
      const heading = inLanguage(isForPatients ? words.patients : words.newcomers, language);
      return `<h2>${heading}</h2><ul class="rows">${rows.join('')}</ul>`;
    };
    const body = `<p>${inLanguage(words.hint, language)}</p>${list(true)}${list(false)}`;
    return sendPage(reply, smallPage({ language, title: inLanguage(LINKS, language), body }));
  });

  app.get<{ Params: { id: string } }>('/demo/links/:id', (request, reply) => {
    const link = demoLinks[request.params.id];
    if (!link) throw new Refusal(404, 'There is no such link.');
    const { patient, securityKey } = newPatient(languageOf(request));
    // Every link gets a patient to work with, even one for newcomers, where the browser isn't
    // signed in as that patient.
    const target = link.open({ world, patient, securityKey });
    forgetRequests(request, reply);
    if (link.isForPatients)
      return sendPage(reply, handOverPage(patient, signIn(reply, world, patient), securityKey, target));
    signOut(request, reply, world);
    return sendPage(reply, freshStart(target));
  });

  // Shows in a browser how the sign-in page looks in the phone's application after a link has opened the application.
  // The script `phone.js` simulates the functions of the phone that the page calls.
  app.get('/m/phone.html', async (request, reply) => {
    // Fetches the sign-in page through the service's own routes, without a network connection. For
    // the language `de`, this is `/m/login.de.html`.
    const { body } = await app.inject(`/m/login.${languageOf(request)}.html`);
    // The script stands before the application's element, so the browser runs it before it parses
    // the rest of the page. If the page lacks this exact tag, it is sent without the script.
    const page = body.replace('<div id="app">', (start) => `<script src="/demo/phone.js"></script>${start}`);
    return sendPage(reply, page);
  });
  app.get('/demo/phone.js', async (_request, reply) => {
    // The path is relative to this module, not to the working directory. The script is read for
    // each request, so an edit shows after a reload.
    const script = await readFile(new URL('../demo/phone.js', import.meta.url));
    return reply.type('text/javascript; charset=utf-8').send(script);
  });
};
