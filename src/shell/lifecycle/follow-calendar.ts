import { calendar } from '../../localization';
import type { ShellServices } from '../services';

const OFTEN = 15_000;

/** Keeps `calendar` at the service's time and in the device's time zone. */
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
  // The timer above stands still while the device sleeps.
  for (const event of ['focus', 'pageshow', 'visibilitychange']) addEventListener(event, onReturn, true);
}
