import type { FastifyRequest } from 'fastify';

const ADDRESS = /^(::ffff:)?127\.|^::1$/;
const HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/;

/** Whether somebody at this machine asks, and not a website that is open in their browser: that names the page's site, or
 *  calls this machine by a name of its own. A web server in front of the service passes on requests from everywhere, with a
 *  host that anybody can make up, and says so in a header. */
export const isOfThisMachine = ({ ip, host, headers }: FastifyRequest): boolean =>
  ADDRESS.test(ip) &&
  HOST.test(host) &&
  headers['x-forwarded-proto'] === undefined &&
  !/^(cross|same)-site$/.test(String(headers['sec-fetch-site']));
