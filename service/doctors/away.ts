import type { AwayMode } from '../../src/doctors';

/** Whether a doctor is away at this moment, which is now unless said otherwise. */
export const isAway = (mode: AwayMode | undefined, time = Date.now()): boolean =>
  Boolean(mode?.untilDate && Date.parse(mode.untilDate) > time);
