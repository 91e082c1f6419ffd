/*
 * Checks that `untilLineIsFree` also waits for a file that is requested only when another one
 * arrives.
 */
import { expect, test } from 'vitest';
import { noteArrival, untilLineIsFree } from './later';
import { wait } from './wait';

test('what is fetched ahead waits for the files that are asked for, also for those of a file and for one that fails', async () => {
  const order: string[] = [];
  const screen = wait(5).then(() => {
    order.push('screen');
    const part = wait(5).then(() => {
      order.push('part');
      throw new Error('offline');
    });
    // Noted before `screen` resolves, so the set of arrivals isn't empty in between.
    noteArrival(part);
  });
  noteArrival(screen);
  await untilLineIsFree();
  expect(order).toEqual(['screen', 'part']);
});
