import type { FastifyRequest } from 'fastify';

const ADDRESS = /^(::ffff:)?127\.|^::1$/;
const HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/;

/** Returns whether a request was made on this machine. A local IP address alone doesn't prove that:
 *  - A reverse proxy may have passed the request on from elsewhere. Then `x-forwarded-proto` is set.
 *  - A website may have sent the request through a browser on this machine. Then `sec-fetch-site` names another site,
 *    or `host` is the website's own name (DNS rebinding). */
export const isOfThisMachine = ({ ip, host, headers }: FastifyRequest): boolean =>
  ADDRESS.test(ip) &&
  HOST.test(host) &&
  headers['x-forwarded-proto'] === undefined &&
  !/^(cross|same)-site$/.test(String(headers['sec-fetch-site']));
