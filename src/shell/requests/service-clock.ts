import { calendar } from '../../localization';

/** The header counts whole seconds, and a long answer takes its time. */
const INEXACT = 60_000;

/** What time it is for the service. The device's own clock may be wrong by a day. */
export class ServiceClock {
  /** the service's time when the page's steady clock stood at zero */
  #start?: number;

  /** Each answer names its time. The phone's pages come from elsewhere and can't read it. */
  hear({ headers }: Response): void {
    const start = Date.parse(headers.get('Date') ?? '') - performance.now();
    if (Number.isNaN(start)) return;
    // Of answers that agree, the furthest is the nearest.
    const isBehind = this.#start !== undefined && start < this.#start && start > this.#start - INEXACT;
    if (!isBehind) this.#start = start;
    // The device may have shown another day so far.
    calendar.update();
  }

  /** `unknown` stands in where no answer has named its time: the newest that is known of the service, where it mustn't be
   *  too late. */
  now(unknown = new Date()): Date {
    return this.#start === undefined ? unknown : new Date(this.#start + performance.now());
  }
}

/** of the page */
export const serviceClock = new ServiceClock();

/** In place of `Date.now()` wherever a date of the service is compared with now: whether an appointment is over mustn't
 *  depend on the device. */
export const serviceNow = (): number => serviceClock.now().getTime();
