import { calendar } from '../../localization';

/** Milliseconds by which the date in a reply can be too early: the header has whole seconds, and the reply may take
 *  long to arrive. */
const INEXACT = 60_000;

/** Clock with the service's time. Needed because of clock skew: the device's own clock may be wrong by a day. */
export class ServiceClock {
  /** Differences between the service's time and the page's two clocks. `steady` is added to `performance.now()`, and
   *  `device` to `Date.now()`. */
  #start?: { steady: number; device: number };

  /** Sets the clock by the date of a response. The phone's application can't read that header, because its pages have
   *  another origin. */
  hear({ headers }: Response): void {
    const time = Date.parse(headers.get('Date') ?? '');
    if (Number.isNaN(time)) return;
    const steady = time - performance.now();
    // Delays only make a response's date too early. So of several dates that nearly agree, the latest is the most
    // exact.
    const before = this.#start?.steady;
    const isBehind = before !== undefined && steady < before && steady > before - INEXACT;
    const start = isBehind ? before : steady;
    // The user may have changed the device's clock, so its difference is computed again after each response.
    this.#start = { steady: start, device: start + performance.now() - Date.now() };
    // Corrects the page's calendar, which may have used the device's time until now.
    calendar.updateTime();
  }

  /** Returns the service's time. As long as no response has given the time, returns `unknown`, by default the device's
   *  time. If a time that is too late would do harm, pass the latest known date of the service as `unknown`. */
  now(unknown = new Date()): Date {
    if (!this.#start) return unknown;
    // On some devices `performance.now()` stops during sleep, and there may be no connection after that. So the later
    // of the two times is used.
    const { device, steady } = this.#start;
    return new Date(Math.max(steady + performance.now(), device + Date.now()));
  }
}

/** the clock that the whole page shares */
export const serviceClock = new ServiceClock();

/** Use this instead of `Date.now()` to compare a date of the service with the present time, for example to find out
 *  whether an appointment is over. The device's clock may be wrong. */
export const serviceNow = (): number => serviceClock.now().getTime();
