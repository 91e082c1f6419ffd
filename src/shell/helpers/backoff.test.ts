/*
 * Runs retry pauses on fake timers and compares the seconds at which requests go out. The pauses
 * and the time of the last reply are shared by the whole module, so each simulated run has to stop
 * its own pause and start from a fresh reply.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Backoff, endPauses, noteAnswer } from './backoff';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Simulates a request that always fails and is sent again after each pause. Resolves with the seconds at which it was
 *  sent. `happens` is called each second. */
async function tries(seconds: number, happens: (second: number) => void = () => {}): Promise<number[]> {
  const pause = new Backoff();
  const start = Date.now();
  const times: number[] = [];
  const fail = () => {
    times.push(Math.round((Date.now() - start) / 1000));
    // Each try starts the next pause, which doubles until it reaches 30 seconds. After `stop` the
    // promise stays pending, so the chain ends there.
    void pause.wait().then(fail);
  };
  fail();
  for (let second = 1; second <= seconds; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    happens(second);
  }
  pause.stop();
  expect(vi.getTimerCount()).toBe(0);
  return times;
}

// A pause that is cut short still counts its 5 seconds from its beginning. The try at 31 followed
// by a notification at 33 therefore leads to one at 36, whereas at 45 those seconds are long over
// and the try follows at once.
test.each<[string, (second: number) => void, number[]]>([
  ['nothing tells that it is well', () => {}, [0, 1, 3, 7, 15, 31, 61, 91]],
  ['the patient goes on reading other things', () => noteAnswer(false), [0, 1, 3, 7, 15, 31, 61, 91]],
  ['something comes after a silence', (second) => second === 45 && noteAnswer(false), [0, 1, 3, 7, 15, 31, 45]],
  ['a message is sent', (second) => second === 45 && noteAnswer(true), [0, 1, 3, 7, 15, 31, 45]],
  ['a notification arrives soon after a try', (second) => second === 33 && endPauses(), [0, 1, 3, 7, 15, 31, 36, 66]],
  ['notifications never end', () => endPauses(), [0, 1, 3, 7, 12, 17, 22, 27, 32, 37, 42, 47, 52, 57, 62]],
])('what is refused is asked for again less and less often; %s', async (_what, happens, expected) => {
  const last = expected.at(-1)!;
  // Sets the time of the last reply to now, so that a silence is measured from the start of this
  // run.
  noteAnswer(false);
  expect(await tries(last + 1, happens)).toEqual(expected);
});

test('all pauses end at once, and what has worked begins with a short one', async () => {
  const pauses = [new Backoff(30_000), new Backoff(60_000)];
  const ended = vi.fn();
  for (const pause of pauses) void pause.wait().then(ended);
  await vi.advanceTimersByTimeAsync(10_000);
  // Both pauses have already lasted 10 seconds, more than the 5 that remain after shortening, so
  // they end without further waiting.
  endPauses();
  await vi.advanceTimersByTimeAsync(0);
  expect(ended).toHaveBeenCalledTimes(2);
  pauses[0]!.reset();
  void pauses[0]!.wait().then(ended);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(ended).toHaveBeenCalledTimes(3);
});
