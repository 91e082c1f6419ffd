import type { FastifyInstance } from 'fastify';

const ALLOWED = [
  'Content-Type',
  'Cache-Control',
  'X-Vemora-Session',
  'X-Vemora-Version',
  'X-Vemora-Profile',
  'X-Vemora-User-Key',
  'X-Vemora-Authenticate',
  // headers of requests to the identity service, which this server simulates
  'Authorization',
  'X-Amz-Date',
  'X-Amz-Security-Token',
  'X-Amz-Target',
  'X-Amz-User-Agent',
];

export function addHeaders(app: FastifyInstance): void {
  app.addHook('onRequest', async (request, reply) => {
    reply.headers({
      'Cache-Control': 'no-store',
      // A header, because browsers ignore `frame-ancestors` in a page's `<meta>` tag.
      'Content-Security-Policy': "frame-ancestors 'self'",
      'Referrer-Policy': 'same-origin',
      'X-Content-Type-Options': 'nosniff',
    });
    if (!request.headers.origin || request.url.startsWith('/control/')) return;
    // The pages of the native shell have another origin. They send their session in a header, so they need no cookies
    // here.
    reply.headers({
      'Access-Control-Allow-Origin': '*',
      'Access-Control-Expose-Headers': 'X-Vemora-Session',
    });
    if (request.method !== 'OPTIONS' || !request.headers['access-control-request-method']) return;
    return reply
      .headers({
        'Access-Control-Allow-Headers': ALLOWED.join(', '),
        'Access-Control-Allow-Methods': 'GET, POST, PUT, DELETE',
        'Access-Control-Max-Age': '600',
      })
      .code(204)
      .send();
  });
}
