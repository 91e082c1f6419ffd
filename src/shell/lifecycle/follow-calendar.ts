import { calendar } from '../../localization';
import type { ShellServices } from '../services';

const OFTEN = 15_000;

/** Keeps `calendar` at the service's time and in the device's time zone. A page can stay open for days, so the date and
 *  the time zone can change. Timers stand still while the device sleeps, so the time is also updated when the user
 *  returns. */
export function followCalendar({ serviceClock }: Pick<ShellServices, 'serviceClock'>): void {
  calendar.now = () => serviceClock.now();
  let offset = new Date().getTimezoneOffset();
  setInterval(() => {
    const before = offset;
    offset = new Date().getTimezoneOffset();
    // Reading the name of the time zone is slow on an old phone. So it is read only if the offset has changed.
    if (offset === before) calendar.tick();
    else calendar.update();
  }, OFTEN);
  // Updates the time before other listeners react to the user's return. Focus events of single controls are ignored.
  const onReturn = ({ target }: Event) => target instanceof Element || calendar.update();
  for (const event of ['focus', 'pageshow', 'visibilitychange']) addEventListener(event, onReturn, true);
}
