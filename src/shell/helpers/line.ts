import { untilIdle } from './idle';
import { wait } from './wait';

/** Files of the application that are on their way. */
const arrivals = new Set<Promise<unknown>>();

/** Whoever has waited for a file asks for the next one within that time. */
const PAUSE = 100;

let turn = Promise.resolve();

/** The build has each `import()` tell what it fetches. */
export function noteArrival(arrival: Promise<unknown>): void {
  arrivals.add(arrival);
  const end = () => arrivals.delete(arrival);
  arrival.then(end, end);
}

/** Resolves when no file is on its way, for one after the other. What is fetched before anybody asks for it waits for this
 *  each time: on a slow line it would keep back what the patient has asked for. */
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
