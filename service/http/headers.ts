import type { FastifyInstance } from 'fastify';

const ALLOWED = [
  'Content-Type',
  'Cache-Control',
  'X-Vemora-Session',
  'X-Vemora-Version',
  'X-Vemora-Profile',
  'X-Vemora-User-Key',
  'X-Vemora-Authenticate',
  // of the hosted identity service and its key table
  'Authorization',
  'X-Amz-Date',
  'X-Amz-Security-Token',
  'X-Amz-Target',
  'X-Amz-User-Agent',
];

/** Headers of every reply. What a page may load and run stands in the page's own policy; here is what a page
 *  can't say of itself. */
export function addHeaders(app: FastifyInstance): void {
  app.addHook('onRequest', async (request, reply) => {
    reply.headers({
      'Cache-Control': 'no-store',
      'Content-Security-Policy': "frame-ancestors 'self'",
      'Referrer-Policy': 'same-origin',
      'X-Content-Type-Options': 'nosniff',
    });
    if (!request.headers.origin || request.url.startsWith('/control/')) return;
    // Inside the native shell the page comes from elsewhere. It names its session in a header, so no cookies here.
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
