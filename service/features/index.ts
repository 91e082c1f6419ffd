import type { FastifyInstance } from 'fastify';
import type { World } from '../world';
import { account } from './account';
import { calls } from './calls';
import { control } from './control';
import { demo } from './demo';
import { devices } from './devices';
import { downloads } from './downloads';
import { entities } from './entities';
import { events } from './events';
import { keys } from './keys';
import { menu } from './menu';
import { pages } from './pages';
import { pictures } from './pictures';
import { reports } from './reports';
import { sitePages } from './site-pages';
import { suggestions } from './suggestions';
import { terms } from './terms';
import { userDataRoutes } from './user-data';

/** The routes of one subject. */
export type Feature = (app: FastifyInstance, world: World) => void;

export const features: Feature[] = [
  pages,
  userDataRoutes,
  entities,
  events,
  devices,
  account,
  keys,
  terms,
  suggestions,
  pictures,
  calls,
  downloads,
  menu,
  reports,
  sitePages,
  demo,
  control,
];
