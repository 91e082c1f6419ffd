import { callDatabase } from '../calls/database';
import type { Feature } from '.';

/** What calls need beside requests. */
export const callLines: Feature = (app) => {
  callDatabase(app);
};
