import multipart from '@fastify/multipart';
import type { FastifyInstance } from 'fastify';

/** Adds parsers for forms. Forms with files must be read by `readForm`. JSON requests may have an empty body, because
 *  the application sends deletions without one. */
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
