import type { FastifyRequest } from 'fastify';

/** Returns the scheme and host under which the page was opened. A proxy before the service says in a header whether it
 *  was https. */
export const siteAddress = ({ headers, host }: Pick<FastifyRequest, 'headers' | 'host'>): string =>
  `${headers['x-forwarded-proto'] === 'https' ? 'https' : 'http'}://${host}`;
