import type { AwayMode } from '../../src/doctors';

/** Returns whether a doctor is away at a time, by default now. */
export const isAway = (mode: AwayMode | undefined, time = Date.now()): boolean =>
  Boolean(mode?.untilDate && Date.parse(mode.untilDate) > time);
