import { afterFrame } from '../../toolkit/after-frame';
import { wait } from './wait';

/* Work that isn't urgent waits for one of these promises:
 *
 * | promise            | resolves when                               | for work                                    |
 * | ------------------ | ------------------------------------------- | ------------------------------------------- |
 * | isPageSeen         | nothing covers the page any more            | that completes the first screen             |
 * | isPageFilled       | the first screen shows its data             | that sends further requests                 |
 * | untilStartIsOver() | first screen filled, no file being loaded   | that the start doesn't need                 |
 * | untilLineIsFree()  | no file is being loaded                     | that prefetches what the user may open next |
 * | untilIdle()        | the browser is idle, or after half a second | whose result the user soon needs            |
 * | untilAtRest()      | nothing moves on the page                   | that takes long, and for which nobody waits | */

/** If the browser is idle for this many milliseconds, nothing moves on the page. Between two frames of an animation,
 *  the browser is idle for a shorter time. */
const OF_A_PAGE_AT_REST = 30;
const RETRY = 500;

// Some browsers lack `requestIdleCallback`.
const canTell = () => 'requestIdleCallback' in globalThis;

export const untilIdle = (): Promise<unknown> =>
  canTell() ? new Promise((resolve) => requestIdleCallback(resolve, { timeout: RETRY })) : Promise.resolve();

export async function untilAtRest(): Promise<void> {
  const isAtRest = () =>
    new Promise<boolean>((resolve) =>
      requestIdleCallback((moment) => resolve(moment.timeRemaining() > OF_A_PAGE_AT_REST)),
    );
  while (canTell() && !(await isAtRest())) await wait(RETRY);
}

/** milliseconds after which a file or a request that never arrives stops delaying others */
const LONGEST_WAIT = 15_000;

/** files of the application that are being loaded */
const arrivals = new Set<Promise<unknown>>();

/** Milliseconds to wait after a file has arrived, because the code that needed it often requests another file
 *  immediately. */
const PAUSE = 100;

let turn = Promise.resolve();

/** Notes a file that is being loaded. The build adds a call of this function to each `import()`. */
export function noteArrival(file: Promise<unknown>): void {
  const arrival = Promise.race([file, wait(LONGEST_WAIT)]);
  arrivals.add(arrival);
  const end = () => arrivals.delete(arrival);
  arrival.then(end, end);
}

/** Resolves when no file is being loaded. If there are several callers, each one waits until the one before it was let
 *  through, and then until the files that the earlier caller has begun to load have arrived. So two prefetches don't
 *  run at the same time. */
export function untilLineIsFree(): Promise<void> {
  turn = turn.then(async () => {
    do {
      await Promise.allSettled(arrivals);
      await wait(PAUSE);
      await untilIdle();
    } while (arrivals.size);
  });
  return turn;
}

export const isPageSeen = new Promise<void>((resolve) => {
  const onDisplay = () => {
    // The waiting work must not delay the frame that shows the page.
    afterFrame(resolve);
    // Pages in the background have no frames.
    setTimeout(resolve, RETRY);
  };
  // Some unit tests have no window, and therefore no `addEventListener`.
  globalThis.addEventListener?.('bodyDisplay', onDisplay, { once: true });
});

let filling: Promise<unknown>[] | undefined = [];

/** Delays `isPageFilled` until this work for the first screen is done. Has no effect for later screens. */
export function fillFirstScreen(work: Promise<unknown>): void {
  filling?.push(work);
}

export const isPageFilled: Promise<unknown> = isPageSeen.then(() => {
  const works = filling ?? [];
  // From now on, `fillFirstScreen` adds nothing. Otherwise this list would grow for as long as the page is open.
  filling = undefined;
  return Promise.race([Promise.allSettled(works), wait(LONGEST_WAIT)]);
});

export const untilStartIsOver = (): Promise<void> => isPageFilled.then(untilLineIsFree);
