import type { FastifyRequest } from 'fastify';

const ADDRESS = /^(::ffff:)?127\.|^::1$/;
const HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/;

/** Returns whether a request comes from a person at this machine. `sec-fetch-site` or another host name shows that a
 *  website in their browser has sent it. `x-forwarded-proto` shows that a web server has passed it on from
 *  elsewhere. */
export const isOfThisMachine = ({ ip, host, headers }: FastifyRequest): boolean =>
  ADDRESS.test(ip) &&
  HOST.test(host) &&
  headers['x-forwarded-proto'] === undefined &&
  !/^(cross|same)-site$/.test(String(headers['sec-fetch-site']));
