const LONGEST = 60_000;

/** Milliseconds before something is asked for again that has failed `times` times before this one: whoever refuses it may do
 *  so because too much is asked. */
export const growingPause = (first: number, times: number): number => Math.min(first * 2 ** times, LONGEST);
