import type { FastifyReply, FastifyRequest } from 'fastify';
import { inLanguage, text } from '../demo/texts';
import { sendClinicFile } from '../http/clinic-files';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { siteAddress } from '../http/site-address';
import { placeSettings, shareValues, signInSettings } from '../page-settings';
import { partnerOf } from '../partner/partner';
import { builtPage } from '../site/built-page';
import { sendPage as sendText, smallPage } from '../site/document';
import { settingsScript } from '../site/settings-script';
import type { Feature } from '.';

const NOT_SHARED = text(
  'These records are not shared',
  'Diese Daten sind nicht freigegeben',
  'Тези данни не са споделени',
);

const isPhone = ({ headers }: FastifyRequest): boolean => /Android|iPhone|iPad/.test(headers['user-agent'] ?? '');

/** Routes for the application's pages in the visitor's language, and for the files beside them. */
export const pages: Feature = (app, world) => {
  /** Sends a page of the build. A page with `values` is written for this visit and isn't cached. */
  const sendPage = async (request: FastifyRequest, reply: FastifyReply, name: string, values: object = {}) => {
    const page = `${name}.${languageOf(request)}`;
    if (Object.keys(values).length) return sendText(reply, await builtPage(app, page, 'values', values));
    const file = `${page}.html`;
    if (!(await app.site.send(request, reply, file))) throw new Refusal(404, `This build has no page ${file}.`);
    return reply;
  };

  // A browser without any cookie is here for the first time and starts at the sign-in page. The home page redirects
  // everybody else who isn't signed in.
  app.get('/', (request, reply) =>
    reply.redirect(`${request.headers.cookie ? '/m/' : '/m-login/'}${isPhone(request) ? '' : '?desktop=1'}`),
  );
  app.get('/m/', (request, reply) => sendPage(request, reply, 'home'));
  // Page that shows PDF files. It runs in a frame of the home page and takes the language from there.
  app.get('/openPdf', async (request, reply) => {
    if (!(await app.site.send(request, reply, 'openPdf.html'))) throw new Refusal(404, 'This build has no such page.');
    return reply;
  });
  // Page that shows a picture in a new window.
  app.get('/image', (request, reply) => sendPage(request, reply, 'image'));
  // Page that a new window shows until the application knows the final address for this window.
  for (const address of ['/redirect-proxy', '/payment-redirect'])
    app.get(address, (request, reply) => sendPage(request, reply, 'payment-redirect'));
  app.get<{ Params: { shareId: string } }>('/shares/:shareId', (request, reply) => {
    const values = shareValues(world, request.params.shareId);
    if (values) return sendPage(request, reply, 'home', values);
    // If the link's records aren't shared, a page says so. The home page would show the visitor's own records, or ask
    // for a sign-in.
    const language = languageOf(request);
    return sendText(reply.code(404), smallPage({ language, title: inLanguage(NOT_SHARED, language), body: '' }));
  });
  app.get('/m-login/', (request, reply) => sendPage(request, reply, 'login'));
  // Link in a mail that verifies an e-mail address.
  app.get<{ Params: { code: string } }>('/email-verified/:code', (request, reply) => {
    const data = world.emailOfCode(request.params.code);
    return sendPage(request, reply, 'login', data && { userEmailCodeData: JSON.stringify(data) });
  });

  // Settings of this deployment, which each page loads first.
  for (const address of ['/m/config.js', '/config.js'])
    app.get(address, async (request, reply) => {
      const site = siteAddress(request);
      const places = { ...placeSettings(site, partnerOf(world).port), ...signInSettings(site) };
      reply.type('text/javascript; charset=utf-8');
      return settingsScript({ start: world.id, places });
    });

  app.setNotFoundHandler(async (request, reply) => {
    const url = request.raw.url!;
    if (url.startsWith('/api/')) console.warn(`No such operation: ${request.method} ${url.split('/', 4).join('/')}`);
    else {
      const file = url.replace(/^\/(m\/)?/, '');
      if ((await sendClinicFile(reply, file)) || (await app.site.send(request, reply, file))) return reply;
    }
    throw new Refusal(404, 'There is nothing at this address.');
  });
};
