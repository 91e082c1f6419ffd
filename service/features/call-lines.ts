import { callDatabase } from '../calls/database';
import { mediaServer } from '../calls/media-server';
import type { Feature } from '.';

/** What calls need beside requests. */
export const callLines: Feature = (app) => mediaServer(app, callDatabase(app));
