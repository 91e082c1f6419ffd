import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { Disturbance } from './traffic';

declare module 'fastify' {
  interface FastifyContextConfig {
    /** Bodies of these requests are kept nowhere. */
    isSecret?: boolean;
  }
}

/** What happens to an answer once the service has done its work. */
const later = new WeakMap<FastifyRequest, Disturbance>();

async function apply({ delay, status, body, drop }: Disturbance, request: FastifyRequest, reply: FastifyReply) {
  if (delay) await wait(delay);
  if (drop) {
    reply.hijack();
    // Browsers repeat a request on their own when a kept connection just ends. What is no HTTP fails at once.
    request.raw.socket.end('-');
  } else if (status) await reply.code(status).send(body ?? '');
}

/** Notes what patients' pages send, and does to it what a test has asked for. */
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
