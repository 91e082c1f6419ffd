import type { FastifyRequest } from 'fastify';

const ADDRESS = /^(::ffff:)?127\.|^::1$/;
const HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/;

/** Returns whether a person at this machine sends the request. `sec-fetch-site` or another host name reveals a website
 *  in their browser, and `x-forwarded-proto` a web server that passes on requests from elsewhere. */
export const isOfThisMachine = ({ ip, host, headers }: FastifyRequest): boolean =>
  ADDRESS.test(ip) &&
  HOST.test(host) &&
  headers['x-forwarded-proto'] === undefined &&
  !/^(cross|same)-site$/.test(String(headers['sec-fetch-site']));
