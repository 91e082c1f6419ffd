import type { FastifyRequest } from 'fastify';

const ADDRESS = /^(::ffff:)?127\.|^::1$/;
const HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/;

/** Returns whether a request was made on this machine. */
export const isOfThisMachine = ({ ip, host, headers }: FastifyRequest): boolean =>
  ADDRESS.test(ip) &&
  // Accepts only the usual names of this machine, such as "localhost". A website can make its own host name lead to
  // this machine (DNS rebinding), and its requests then arrive with that host name.
  HOST.test(host) &&
  // Set by reverse proxies, which pass on requests from other machines.
  headers['x-forwarded-proto'] === undefined &&
  // Refuses requests that another website sends through a browser on this machine. The browser marks them with
  // "cross-site" or "same-site" in this header.
  !/^(cross|same)-site$/.test(String(headers['sec-fetch-site']));
