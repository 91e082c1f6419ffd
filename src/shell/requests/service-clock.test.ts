/*
 * Checks that a second, late answer corrects `ServiceClock` after the device's clock was changed
 * or the page slept, while the test moves both browser clocks itself.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ServiceClock } from './service-clock';

const HOUR = 3_600_000;
const START = Date.parse('2027-01-05T08:00:00Z');

afterEach(() => void vi.useRealTimers());

/** Creates a response that arrives at `time`, `delay` milliseconds after the service has written its date. */
const answer = (time: number, delay = 0) =>
  new Response('', { headers: { Date: new Date(time - delay).toUTCString() } });

test.each([
  ['is set forward', 24 * HOUR, 0],
  ['is set back', -24 * HOUR, 0],
  ['goes on while the page sleeps', 0, 7 * HOUR],
])('when the device’s clock %s, the next answer puts the time right, also a slow one', (_, change, sleep) => {
  vi.useFakeTimers({ now: START - 24 * HOUR, toFake: ['Date'] });
  let steady = 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => steady);
  const clock = new ServiceClock();
  clock.hear(answer(START));
  steady += HOUR;
  vi.setSystemTime(Date.now() + HOUR + sleep + change);
  const now = START + HOUR + sleep;
  clock.hear(answer(now, 5000));
  // After the sleep, the late answer's larger start replaces the stored one, so the clock is 5000
  // ms behind. In the other cases the stored start is kept.
  expect(Math.abs(clock.now().getTime() - now)).toBeLessThanOrEqual(5000);
});
