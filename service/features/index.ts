import type { FastifyInstance } from 'fastify';
import { identityRoutes } from '../identity';
import type { World } from '../world';

/** The routes of one subsystem. */
export type Feature = (app: FastifyInstance, world: World) => void;

export const features: Feature[] = [identityRoutes];
