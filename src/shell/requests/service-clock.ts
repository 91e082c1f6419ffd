import { calendar } from '../../localization';

/** Milliseconds by which the date in a reply can be too early: the header has whole seconds, and the reply may take
 *  long to arrive. */
const INEXACT = 60_000;

/** Clock with the service's time. Needed because of clock skew: the device's own clock may be wrong by a day. */
export class ServiceClock {
  /** Differences between the service's time and the page's two clocks. `steady` is added to `performance.now()`, and
   *  `device` to `Date.now()`. */
  #start?: { steady: number; device: number };

  /** Sets the clock by the `Date` header of a response. Does nothing in the phone's application: its pages have another
   *  origin, so they can't read this header. */
  hear({ headers }: Response): void {
    const time = Date.parse(headers.get('Date') ?? '');
    if (Number.isNaN(time)) return;
    const steady = time - performance.now();
    // Ignores a `steady` that is up to a minute smaller than `before`, because a slow reply brings an old time.
    const before = this.#start?.steady;
    const isBehind = before !== undefined && steady < before && steady > before - INEXACT;
    const start = isBehind ? before : steady;
    // The user may have changed the device's clock, so `device` is computed again after each response.
    this.#start = { steady: start, device: start + performance.now() - Date.now() };
    // Corrects the page's calendar, which may have used the device's time until now.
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
