import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { Disturbance } from './traffic';

declare module 'fastify' {
  interface FastifyContextConfig {
    /** The bodies of requests to this route aren't recorded, because they contain secrets. */
    isSecret?: boolean;
  }
}

/** Disturbances that delay, replace or drop only the reply, after the service has handled the request. */
const later = new WeakMap<FastifyRequest, Disturbance>();

async function apply({ delay, status, body, drop }: Disturbance, request: FastifyRequest, reply: FastifyReply) {
  if (delay) await wait(delay);
  if (drop) {
    reply.hijack();
    // Sends an invalid reply, because browsers would repeat a request that got no reply.
    request.raw.socket.end('-');
  } else if (status) await reply.code(status).send(body ?? '');
}

/** Records the requests of patients' pages, and disturbs them as a test has asked. */
export function watchTraffic(app: FastifyInstance): void {
  app.addHook('preHandler', async (request, reply) => {
    const { visitor, method, url, headers, body } = request;
    if (!visitor || url.startsWith('/control/')) return;
    const { isSecret } = request.routeOptions.config;
    visitor.traffic.add({ method, url, headers, body: isSecret ? undefined : body });
    const disturbance = visitor.traffic.take(method, url);
    if (disturbance?.after) later.set(request, disturbance);
    else if (disturbance) await apply(disturbance, request, reply);
  });
  app.addHook('onSend', async (request, reply, payload) => {
    const { delay, status, body, drop } = later.get(request) ?? {};
    if (delay) await wait(delay);
    if (drop) request.raw.socket.end('-');
    if (!status) return payload;
    reply.code(status).removeHeader('content-length');
    return body ?? '';
  });
}
