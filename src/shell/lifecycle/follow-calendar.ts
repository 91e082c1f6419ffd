import { calendar } from '../../localization';
import type { ShellServices } from '../services';

const OFTEN = 15_000;

/** A page stays open for days: over midnight and over borders, also while the device sleeps and its timers stand still. Its
 *  time is the service's, in the zone of the device. */
export function followCalendar({ serviceClock }: Pick<ShellServices, 'serviceClock'>): void {
  calendar.now = () => serviceClock.now();
  let offset = new Date().getTimezoneOffset();
  setInterval(() => {
    const before = offset;
    offset = new Date().getTimezoneOffset();
    // To ask for the zone holds up an old phone: while the page is in front, another hour tells of another one.
    if (offset === before) calendar.tick();
    else calendar.update();
  }, OFTEN);
  // Before all others that hear of a return. The focus of a control is none.
  const onReturn = ({ target }: Event) => target instanceof Element || calendar.update();
  for (const event of ['focus', 'pageshow', 'visibilitychange']) addEventListener(event, onReturn, true);
}
