import { afterFrame } from '../../toolkit/after-frame';
import { wait } from './wait';

/* What can wait, waits for one of these.
 *
 * | wait for           | resolves when                                   | for work                                      |
 * | ------------------ | ----------------------------------------------- | --------------------------------------------- |
 * | isPageSeen         | nothing covers the page any more                | of the first screen, once it is looked at     |
 * | isPageFilled       | the first screen has what it shows              | that asks the service for more than that      |
 * | untilStartIsOver() | that, and no file is on its way                 | that the start doesn't need                   |
 * | untilLineIsFree()  | no file is on its way                           | that fetches what the user may open next      |
 * | untilIdle()        | the page has a moment, within half a second     | that somebody waits for, a step at a time     |
 * | untilAtRest()      | nothing moves on the page                       | longer than a frame, that nobody waits for    |
 *
 * What would only hold up the frame that is being drawn runs in `afterFrame` of the toolkit. */

/** A frame takes less than that, and between two of them there is never so much time. */
const OF_A_PAGE_AT_REST = 30;
const RETRY = 500;

// Some browsers can't tell.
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

/** What doesn't come at all holds up nothing else. */
const LONGEST_WAIT = 15_000;

/** Files of the application that are on their way. */
const arrivals = new Set<Promise<unknown>>();

/** Whoever has waited for a file asks for the next one within that time. */
const PAUSE = 100;

let turn = Promise.resolve();

/** The build has each `import()` tell what it fetches. */
export function noteArrival(file: Promise<unknown>): void {
  const arrival = Promise.race([file, wait(LONGEST_WAIT)]);
  arrivals.add(arrival);
  const end = () => arrivals.delete(arrival);
  arrival.then(end, end);
}

/** For one after the other: what is fetched before anybody asks for it waits for this each time, or it would keep back what
 *  the patient has asked for. */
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
    // Whoever waits for it would hold up the frame that shows the page. In the background there is none.
    afterFrame(resolve);
    setTimeout(resolve, RETRY);
  };
  // Tests of the start have no page.
  globalThis.addEventListener?.('bodyDisplay', onDisplay, { once: true });
});

let filling: Promise<unknown>[] | undefined = [];

/** The first screen still waits for this: nothing else shares its line until then. Later screens have no such right. */
export function fillFirstScreen(work: Promise<unknown>): void {
  filling?.push(work);
}

export const isPageFilled: Promise<unknown> = isPageSeen.then(() => {
  const works = filling ?? [];
  // The page lives for days, and keeps nothing of later screens.
  filling = undefined;
  return Promise.race([Promise.allSettled(works), wait(LONGEST_WAIT)]);
});

export const untilStartIsOver = (): Promise<void> => isPageFilled.then(untilLineIsFree);
