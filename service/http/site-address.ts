import type { FastifyRequest } from 'fastify';

/** Scheme and host by which the page was opened. What stands in front of the service says whether that was with https. */
export const siteAddress = ({ headers, host }: Pick<FastifyRequest, 'headers' | 'host'>): string =>
  `${headers['x-forwarded-proto'] === 'https' ? 'https' : 'http'}://${host}`;
