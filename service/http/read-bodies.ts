import multipart from '@fastify/multipart';
import type { FastifyInstance } from 'fastify';

/** Besides JSON: forms, of files as well (`readForm`), and JSON requests without a body, which the application sends for
 *  deletions and the like. */
export function readBodies(app: FastifyInstance): void {
  app.register(multipart);
  const readJson = app.getDefaultJsonParser('error', 'error');
  app.removeContentTypeParser('application/json');
  app.addContentTypeParser<string>('application/json', { parseAs: 'string' }, (request, body, done) => {
    if (body === '') done(null, undefined);
    else readJson(request, body, done);
  });
  app.addContentTypeParser<string>('application/x-www-form-urlencoded', { parseAs: 'string' }, (_request, body, done) =>
    done(null, Object.fromEntries(new URLSearchParams(body))),
  );
}
