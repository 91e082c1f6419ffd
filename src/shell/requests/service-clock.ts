import { calendar } from '../../localization';

/** The header counts whole seconds, and a long answer takes its time. */
const INEXACT = 60_000;

/** What time it is for the service. The device's own clock may be wrong by a day. */
export class ServiceClock {
  /** the service's time when the page's clocks stood at zero */
  #start?: { steady: number; device: number };

  /** Each answer names its time. The phone's pages come from elsewhere and can't read it. */
  hear({ headers }: Response): void {
    const time = Date.parse(headers.get('Date') ?? '');
    if (Number.isNaN(time)) return;
    const steady = time - performance.now();
    // Of answers that agree, the furthest is the nearest.
    const before = this.#start?.steady;
    const isBehind = before !== undefined && steady < before && steady > before - INEXACT;
    const start = isBehind ? before : steady;
    // Somebody may have set the device's clock since: both clocks agree again after each answer.
    this.#start = { steady: start, device: start + performance.now() - Date.now() };
    // The device may have shown another time so far.
    calendar.updateTime();
  }

  /** `unknown` stands in where no answer has named its time: the newest that is known of the service, where it mustn't be
   *  too late. */
  now(unknown = new Date()): Date {
    if (!this.#start) return unknown;
    // Some devices stop the steady clock while they sleep, and wake up without a connection.
    const { device, steady } = this.#start;
    return new Date(Math.max(steady + performance.now(), device + Date.now()));
  }
}

/** of the page */
export const serviceClock = new ServiceClock();

/** In place of `Date.now()` wherever a date of the service is compared with now: whether an appointment is over mustn't
 *  depend on the device. */
export const serviceNow = (): number => serviceClock.now().getTime();
