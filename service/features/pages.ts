import type { FastifyReply, FastifyRequest } from 'fastify';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { pageSettings, shareSettings, visitorSettings } from '../page-settings';
import { scriptValue } from '../site/document';
import type { Feature } from '.';

const queryOf = ({ raw }: FastifyRequest) => /\?.*/.exec(raw.url!)?.[0] ?? '';

export const isPhone = ({ headers }: FastifyRequest): boolean =>
  /Android|iPhone|iPad/.test(headers['user-agent'] ?? '');

/** The application's pages, each in the visitor's language, and the files beside them. */
export const pages: Feature = (app, world) => {
  const sendPage = async (request: FastifyRequest, reply: FastifyReply, name: string) => {
    const file = `${name}.${languageOf(request)}.html`;
    if (!(await app.site.send(request, reply, file))) throw new Refusal(404, `This build has no page ${file}.`);
    return reply;
  };

  app.get('/', (request, reply) =>
    reply.redirect(`${request.visitor ? '/m/' : '/m-login/'}${isPhone(request) ? '' : '?desktop=1'}`),
  );
  app.get('/m/', (request, reply) => sendPage(request, reply, 'home'));
  app.get('/shares/:shareId', (request, reply) => sendPage(request, reply, 'home'));
  app.get<{ Querystring: { noredirect?: string } }>('/m-login/', (request, reply) =>
    request.visitor && request.query.noredirect !== 'true'
      ? reply.redirect(`/m/${queryOf(request)}`)
      : sendPage(request, reply, 'login'),
  );

  // Each page loads the settings of its deployment first, from beside itself.
  for (const folder of ['', '/m', '/m-login', '/shares'])
    app.get(`${folder}/config.js`, (request, reply) => {
      const [, shareId = ''] = /\/shares\/([^/?]+)/.exec(request.headers.referer ?? '') ?? [];
      const settings = {
        ...pageSettings(request.host),
        ...visitorSettings(request.visitor),
        ...shareSettings(world, shareId),
      };
      return reply.type('text/javascript; charset=utf-8').send(`Object.assign(window, ${scriptValue(settings)});\n`);
    });

  app.setNotFoundHandler(async (request, reply) => {
    const url = request.raw.url!;
    if (url.startsWith('/api/')) console.warn(`No such operation: ${request.method} ${url.split('/', 4).join('/')}`);
    else if (await app.site.send(request, reply, url.replace(/^\/(m\/|m-login\/)?/, ''))) return reply;
    throw new Refusal(404, 'There is nothing at this address.');
  });
};
