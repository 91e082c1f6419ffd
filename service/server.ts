import fastify, { type FastifyInstance } from 'fastify';
import { watchTraffic } from './control/disturb';
import { features } from './features';
import { compressAnswers } from './http/compression';
import { addHeaders } from './http/headers';
import { readBodies } from './http/read-bodies';
import { Refusal } from './http/refusal';
import type { Site } from './http/site';
import { recognizeVisitors } from './http/visitor';
import { World } from './world';

/** Site without pages, for tests of the service's replies. */
export const noPages = (): Site => ({ send: async () => false });

/** Creates the whole service. It doesn't listen on a port yet. */
export async function createService(
  siteOf: (app: FastifyInstance) => Site | Promise<Site> = noPages,
  world = new World(),
) {
  const app = fastify({
    forceCloseConnections: true,
    // Accepts long path parameters, because a push token can have more than 100 characters.
    routerOptions: { maxParamLength: 100_000, ignoreTrailingSlash: true },
  });
  readBodies(app);
  addHeaders(app);
  recognizeVisitors(app, world);
  watchTraffic(app);
  compressAnswers(app);
  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    const status = error.statusCode ?? 500;
    if (status >= 500) console.error(`${request.method} ${request.routeOptions.url}`, error);
    return reply
      .code(status)
      .type('text/plain; charset=utf-8')
      .send(error instanceof Refusal || status < 500 ? error.message : '');
  });
  app.decorate('site', await siteOf(app));
  for (const feature of features) feature(app, world);
  return app;
}
