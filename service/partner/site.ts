import { readFile } from 'node:fs/promises';
import cookies from '@fastify/cookie';
import fastify, { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify';
import { watchTraffic } from '../control/disturb';
import { portraitOf } from '../features/pictures';
import { typeOf } from '../http/content-types';
import { languageOf } from '../http/languages';
import { readBodies } from '../http/read-bodies';
import { Refusal } from '../http/refusal';
import { timeZoneOf } from '../http/time-zone';
import { menuData } from '../menu/menu-data';
import { sendPage } from '../site/document';
import type { World } from '../world';
import { bookingRoutes } from './booking-routes';
import { drawPage, type PartnerPage } from './page';
import { type Reader, readerIn } from './pages/parts';
import { type Partner, partnerOf, SIGN_IN_PATH } from './partner';
import { patientRoutes } from './patient-routes';

/** Objects and functions that all routes of the partner's site use. */
export interface PartnerSite {
  app: FastifyInstance;
  partner: Partner;
  world: World;
  reader(request: FastifyRequest): Reader;
  /** address of the patients' application */
  application(request: FastifyRequest): string;
  send(request: FastifyRequest, reply: FastifyReply, page: PartnerPage): Promise<FastifyReply>;
}

/** Name of the session cookie. It contains the port, because browsers don't keep the cookies of different ports apart:
 *  two services on one machine would otherwise overwrite each other's session. */
const sessionCookie = ({ port }: FastifyRequest) => `ordavio-${port}`;
const inter = import.meta.resolve('@fontsource-variable/inter');

/** Creates the site that stands in for the booking partner, on an origin of its own. */
export function createPartnerSite(world: World, applicationPort: number): FastifyInstance {
  const app = fastify({ forceCloseConnections: true, routerOptions: { ignoreTrailingSlash: true } });
  const partner = partnerOf(world);
  const application = ({ hostname }: FastifyRequest) => `http://${hostname}:${applicationPort}`;
  const site: PartnerSite = {
    app,
    partner,
    world,
    application,
    reader: (request) => readerIn(languageOf(request), timeZoneOf(request)),
    // Not cached, so that going back to a page shows the present state of the appointments.
    send: async (request, reply, page) =>
      sendPage(reply.header('Cache-Control', 'no-store'), await drawPage(request, application(request), page)),
  };
  readBodies(app);
  app.register(cookies);
  app.decorateRequest('visitor', {
    getter(this: FastifyRequest) {
      return partner.patientOf(this.cookies[sessionCookie(this)]);
    },
  });
  watchTraffic(app);
  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    const status = error.statusCode ?? 500;
    if (status >= 500) console.error(`${request.method} ${request.routeOptions.url}`, error);
    const { say } = site.reader(request);
    const text = error instanceof Refusal ? say('unknown') : say('failed');
    return site.send(request, reply.code(status), {
      title: text,
      body: '',
      tell: { message: 'ordavioError', error: text },
    });
  });

  // Signs the patient in if the requested address contains a key, and redirects to the same address without the key.
  app.addHook<{ Querystring: { vemora?: string } }>('onRequest', async (request, reply) => {
    const { query, url } = request;
    if (!query.vemora) return;
    const session = partner.signIn(query.vemora);
    if (session) reply.setCookie(sessionCookie(request), session, { path: '/', httpOnly: true, sameSite: 'lax' });
    const page = url.replace(/([?&])vemora=[^&]*&?/, '$1').replace(/[?&]$/, '');
    // The host is included, because "//elsewhere.example" alone would lead to another site.
    return reply.redirect(`http://${request.host}${page}`);
  });

  bookingRoutes(site);
  patientRoutes(site);
  for (const file of ['partner.css', 'partner.js'])
    app.get(`/${file}`, async (_request, reply) =>
      reply.type(typeOf(file)).send(await readFile(new URL(`../site/${file}`, import.meta.url))),
    );
  app.get<{ Params: { '*': string } }>('/inter/*', async ({ params: { '*': file } }, reply) => {
    if (!/^(index\.css|files\/[\w-]+\.woff2)$/.test(file)) throw new Refusal(404, 'There is no such file.');
    return reply.type(typeOf(file)).send(await readFile(new URL(file, inter)));
  });
  app.get<{ Params: { id: string } }>('/faces/:id', async ({ params }, reply) => {
    const face = await portraitOf(/^[\da-f]{24}$/.exec(params.id)?.[0] ?? '').catch(() => undefined);
    if (!face) throw new Refusal(404, 'There is no such picture.');
    return reply.type(face.type).send(face.bytes);
  });

  app.get('/vemora/menu', (request) => {
    const { pathname, search } = new URL(request.headers.referer ?? '/', application(request));
    const signInPath = SIGN_IN_PATH + pathname + search;
    return menuData(request, { application: application(request), isPartnerSite: true, signInPath });
  });
  app.get<{ Querystring: { preloadSection?: string } }>('/vemora/app', (request, reply) =>
    reply.setCookie('preloadSection', request.query.preloadSection ?? '', { path: '/' }).redirect(application(request)),
  );
  app.post('/vemora/logout', (request, reply) => {
    partner.signOut(request.cookies[sessionCookie(request)]);
    return reply.clearCookie(sessionCookie(request), { path: '/' }).redirect('/search/doctors', 303);
  });
  // Never replies. While the page behind a clicked link is loading, the menu marks the link and requests this picture.
  // If the patient stops the loading, the browser also cancels this request, and the menu then removes the mark.
  app.get('/endlessLoading.png', (_request, reply) => reply.hijack());
  return app;
}
