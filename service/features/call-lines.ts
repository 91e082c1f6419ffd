import { callDatabase } from '../calls/database';
import { mediaServer } from '../calls/media-server';
import { answerCalls } from '../calls/own-doctor';
import type { Feature } from '.';

/** Connections that calls need: the signalling database, the media server and the demo doctor who takes part. */
export const callLines: Feature = (app, world) => {
  const database = callDatabase(app);
  mediaServer(app, database);
  answerCalls(app, world, database);
};
