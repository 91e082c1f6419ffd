import type { FastifyRequest } from 'fastify';

const ADDRESS = /^(::ffff:)?127\.|^::1$/;
const HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/;

/** Returns whether a request comes from a person at this machine. Another host name, or another site in
 *  `sec-fetch-site`, means that a website has sent the request through the browser of this person. `x-forwarded-proto`
 *  means that a web server has passed the request on from elsewhere. */
export const isOfThisMachine = ({ ip, host, headers }: FastifyRequest): boolean =>
  ADDRESS.test(ip) &&
  HOST.test(host) &&
  headers['x-forwarded-proto'] === undefined &&
  !/^(cross|same)-site$/.test(String(headers['sec-fetch-site']));
