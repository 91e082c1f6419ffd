import { readFileSync } from 'node:fs';
import fastify, { type FastifyInstance } from 'fastify';
import { BuiltFiles } from '../http/built-files';
import { sendClinicFile } from '../http/clinic-files';
import { openStream } from '../http/open-stream';
import { Refusal } from '../http/refusal';
import { siteAddress } from '../http/site-address';
import { phonePlaces } from '../page-settings';
import { partnerOf } from '../partner/partner';
import { memberAddress, nameOf, type OtherProvider, tokenOf } from '../providers/people';
import { scriptValue } from '../site/document';
import { settingsScript } from '../site/settings-script';
import type { World } from '../world';

export type PhoneSystem = 'ios' | 'android';

interface Phone {
  system: PhoneSystem;
  /** folder of the pages that are installed with the phone's application */
  pages: string;
  /** folder with the script that simulates the phone */
  bridge: string;
  /** port of the service, on the same machine */
  servicePort: number;
}

/** Replaces the safe-area insets by variables that the simulated iPhone sets. In a desktop browser, the insets are
 *  zero. */
const withEdges = (text: string): string => text.replace(/env\(safe-area-inset-(\w+)\)/g, 'var(--edge-$1, 0px)');

/** Path through which the application opens the service's pages in a window over itself. */
const IN_APP_BROWSER = '/in-app-browser';

/** Referrer of requests that come from the application's own pages. */
const OWN_PAGE = /^http:\/\/[^/]+\/([\w.]+\.html)?([?#]|$)/;

/** Creates a site that shows the phone's application in a browser. Its pages have an origin of their own, and a script
 *  simulates the phone. */
export function createPhoneSite(
  world: World,
  { bridge: bridgeFolder, pages, servicePort, system }: Phone,
): FastifyInstance {
  const app = fastify({ forceCloseConnections: true });
  const own = new BuiltFiles(pages, system === 'ios' ? withEdges : (text) => text);
  const bridge = new BuiltFiles(bridgeFolder, (text) => `window.phoneSystem = ${scriptValue(system)};\n${text}`);

  app.get('/config.js', async ({ headers, hostname }, reply) => {
    const service = siteAddress({ headers, host: `${hostname}:${servicePort}` });
    const places = phonePlaces(service, partnerOf(world).port);
    reply.type('text/javascript; charset=utf-8');
    return settingsScript({ start: world.id, places, isForPhone: true });
  });
  const builtScripts = { '/cordova.js': 'js/phone.js', '/health.js': 'js/health.js' };
  for (const [address, file] of Object.entries(builtScripts))
    app.get(address, async (request, reply) => {
      if (!(await bridge.send(request, reply, file))) throw new Refusal(404, 'This build has no bridge.');
      return reply;
    });

  // On this page, developers add measurements to the health data of the simulated phone.
  const healthPage = readFileSync(new URL('health/page.html', import.meta.url));
  app.get('/health', (_request, reply) => reply.type('text/html; charset=utf-8').send(healthPage));

  // Event stream with the notifications for the phone that has this push token.
  app.get<{ Params: { token: string } }>('/push/:token', ({ params: { token } }, reply) => {
    const send = openStream(reply, () => {
      world.phones.delete(token);
      for (const patient of world.patients.values()) patient.listeners.delete(send);
    });
    world.phones.set(token, send);
    for (const patient of world.patients.values()) patient.connect(token, send);
  });

  // Account that the phone's user has at Google, Apple or Facebook.
  app.get<{ Params: { provider: OtherProvider } }>('/accounts/:provider', ({ params: { provider } }) => {
    const email = memberAddress(world, provider, 'en');
    return { token: tokenOf(provider, email), email, name: nameOf(email) };
  });

  // Address for the phone's in-app browser, in which the application opens pages of the service.
  app.get(`${IN_APP_BROWSER}/*`, ({ url }, reply) =>
    // The handler below refuses a request for an unknown file if the referrer is one of the application's own pages,
    // because a phone has no such file. So the referrer is removed here, and the handler then gets the page from the
    // service.
    reply.header('Referrer-Policy', 'no-referrer').redirect(url.slice(IN_APP_BROWSER.length)),
  );

  app.setNotFoundHandler(async (request, reply) => {
    const { headers, hostname, url } = request;
    if (await sendClinicFile(reply, url.slice(1), true)) return reply;
    if (await own.send(request, reply, url === '/' ? 'index.html' : url.slice(1))) return reply;
    if (OWN_PAGE.test(headers.referer ?? '')) throw new Refusal(404, 'There is no such page on a phone.');
    const answer = await fetch(`http://${hostname}:${servicePort}${url}`, { redirect: 'manual' });
    const location = answer.headers.get('location');
    if (location) return reply.redirect(location, answer.status);
    const type = answer.headers.get('content-type') ?? 'text/plain';
    return reply
      .code(answer.status)
      .type(type)
      .send(Buffer.from(await answer.arrayBuffer()));
  });
  return app;
}
