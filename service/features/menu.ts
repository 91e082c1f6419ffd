import { readFile } from 'node:fs/promises';
import { typeOf } from '../http/content-types';
import { languageOf } from '../http/languages';
import { siteAddress } from '../http/site-address';
import { menuData } from '../menu/menu-data';
import { sendPage } from '../site/document';
import { fillPage } from '../site/fill-page';
import type { Feature } from '.';

/** Routes for the data of the header menu, and for the page of the service's own site that shows this menu. */
export const menu: Feature = (app) => {
  app.get('/api/v1/specific-menu-data', (request) =>
    menuData(request, { application: siteAddress(request), isPartnerSite: false, signInPath: '/m-login/' }),
  );
  app.get('/site/', async (request, reply) => {
    const language = languageOf(request);
    // The section about preparation is left out for signed-in patients. It links to the sign-in page, which would sign
    // them out.
    const preparation = request.visitor ? '' : await fillPage('preparation.html', language);
    return sendPage(reply, await fillPage('clinic.html', language, { preparation }));
  });
  app.get('/site/site.css', async (_request, reply) =>
    reply.type(typeOf('site.css')).send(await readFile(new URL('../site/site.css', import.meta.url))),
  );
};
