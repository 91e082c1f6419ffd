import { callDatabase } from '../calls/database';
import { mediaServer } from '../calls/media-server';
import { answerCalls } from '../calls/own-doctor';
import type { Feature } from '.';

/** What calls need beside requests. */
export const callLines: Feature = (app, world) => {
  const database = callDatabase(app);
  mediaServer(app, database);
  answerCalls(app, world, database);
};
