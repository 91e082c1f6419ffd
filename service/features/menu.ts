import { readFile } from 'node:fs/promises';
import type { FastifyRequest } from 'fastify';
import { initialsOf, type MenuReply } from '../../src/menu/menu-data';
import { typeOf } from '../http/content-types';
import { languageOf } from '../http/languages';
import { signOut } from '../http/visitor';
import { menuLists } from '../menu/menu-lists';
import { menuTexts } from '../menu/menu-texts';
import { drawPartnerPage, partnerPages } from '../menu/partner-pages';
import { sendPage } from '../site/document';
import { fillPage } from '../site/fill-page';
import type { Patient } from '../world';
import type { Feature } from '.';

const unreadMessages = (patient: Patient): number =>
  patient.records('share').reduce((sum, { associatedDoctor }) => {
    const { unreadMessages = 0 } = (associatedDoctor ?? {}) as { unreadMessages?: number };
    return sum + unreadMessages;
  }, 0);

function personalData(patient: Patient): MenuReply {
  // Who has no account has no profile either.
  const [profile = {}] = patient.records('profile') as { firstName?: string; lastName?: string }[];
  const { firstName = '', lastName = '' } = profile;
  return {
    firstName,
    lastName,
    initials: initialsOf(firstName, lastName),
    countLabelsIds: {
      messages: 'menu-messages-count',
      conditions: 'menu-conditions-count',
      profileDropdown: 'menu-profile-count',
    },
    specific: { unreadMessagesCount: unreadMessages(patient) },
  };
}

async function menuData(request: FastifyRequest, isPartnerSite: boolean): Promise<MenuReply> {
  const patient = request.visitor;
  const componentsBuildData = menuLists({ isPartnerSite, patient });
  return {
    componentsBuildData,
    locals: await menuTexts(componentsBuildData, languageOf(request)),
    vemoraUrl: `http://${request.host}`,
    ...(patient ? personalData(patient) : { countLabelsIds: {} }),
  };
}

/** The header menu's data, and the pages around the application that show the menu: those of the service's own site
 *  and those of the booking partner. */
export const menu: Feature = (app, world) => {
  app.get('/api/v1/specific-menu-data', (request) => menuData(request, false));
  app.get('/vemora/menu', (request) => menuData(request, true));

  app.get('/site/', async (request, reply) => sendPage(reply, await fillPage('clinic.html', languageOf(request))));
  app.get('/site/site.css', async (_request, reply) =>
    reply.type(typeOf('site.css')).send(await readFile(new URL('../site/site.css', import.meta.url))),
  );
  for (const [path, page] of Object.entries(partnerPages))
    app.get(`/${path}`, async (request, reply) =>
      request.visitor || page.isPublic
        ? sendPage(reply, await drawPartnerPage(page, languageOf(request)))
        : reply.redirect('/search/doctors'),
    );

  app.get<{ Querystring: { preloadSection?: string } }>('/vemora/app', ({ query }, reply) =>
    reply.setCookie('preloadSection', query.preloadSection ?? '', { path: '/' }).redirect('/'),
  );
  app.post('/vemora/logout', (request, reply) => {
    signOut(request, reply, world);
    return reply.redirect('/search/doctors', 303);
  });
  // The menu takes the end of this request as the sign that the reader has stopped a page from loading.
  app.get('/endlessLoading.png', (_request, reply) => reply.hijack());
};
