import { calendar } from '../../localization';

/** Milliseconds by which the date in a reply can be too early: the header has whole seconds, and the reply may take
 *  long to arrive. */
const INEXACT = 60_000;

/** Clock with the service's time. Needed because of clock skew: the device's own clock may be wrong by a day. */
export class ServiceClock {
  /** Milliseconds to add to a clock of the browser to get the service's time: `steady` to `performance.now()`, and
   *  `device` to `Date.now()`. Both are kept, because `performance.now()` may stand still while the device sleeps, and
   *  the user may change the time of `Date.now()`. */
  #start?: { steady: number; device: number };

  /** Sets the clock by the `Date` header of a response. Does nothing in the phone's application: its pages have another
   *  origin, so they can't read this header. */
  hear({ headers }: Response): void {
    const time = Date.parse(headers.get('Date') ?? '');
    if (Number.isNaN(time)) return;
    // `performance.now()` counts the milliseconds since this page was opened. So `steady` is the service's time at that
    // moment, and should be the same for each response.
    const steady = time - performance.now();
    // `time` is the time at which the service sent the response. If the response took long to arrive, that time is
    // already past, and `steady` is too small. The value from the last response (`before`) is then kept. But if the new
    // value is smaller by a minute or more, `before` counts as wrong, and the new value is used.
    const before = this.#start?.steady;
    const isBehind = before !== undefined && steady < before && steady > before - INEXACT;
    const start = isBehind ? before : steady;
    // `device` is the difference between the service's time and the device's clock. It is computed again after each
    // response, because the user may have changed the device's clock since the last one.
    this.#start = { steady: start, device: start + performance.now() - Date.now() };
    // Until now, `calendar`, which tells the page's components what day it is, may have used the device's time. This
    // call makes it use the service's time.
    calendar.updateTime();
  }

  /** Returns the service's time, or `unknown` if no response has contained the time yet. */
  now(unknown = new Date()): Date {
    if (!this.#start) return unknown;
    // Returns the later of two times, because `performance.now()` stops on some devices while they sleep.
    const { device, steady } = this.#start;
    return new Date(Math.max(steady + performance.now(), device + Date.now()));
  }
}

/** the clock that the whole page shares */
export const serviceClock = new ServiceClock();

/** Compare dates of the service with `serviceNow`, not with `Date.now()`: the device's clock may be wrong. */
export const serviceNow = (): number => serviceClock.now().getTime();
