import { wait } from './wait';

/** A frame takes less than that, and between two of them there is never so much time. */
const OF_A_PAGE_AT_REST = 30;
const RETRY = 500;

// Some browsers can't tell.
const canTell = () => 'requestIdleCallback' in globalThis;

/** Resolves when the page has a moment to spare, at the latest after half a second. */
export const untilIdle = (): Promise<unknown> =>
  canTell() ? new Promise((resolve) => requestIdleCallback(resolve, { timeout: RETRY })) : Promise.resolve();

/** Resolves when nothing moves on the page, for work that takes longer than a frame. */
export async function untilAtRest(): Promise<void> {
  const isAtRest = () =>
    new Promise<boolean>((resolve) =>
      requestIdleCallback((moment) => resolve(moment.timeRemaining() > OF_A_PAGE_AT_REST)),
    );
  while (canTell() && !(await isAtRest())) await wait(RETRY);
}
