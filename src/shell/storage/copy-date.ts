import type { ShellServices } from '../services';
import { readDate } from './stored-date';

/** The date of a copy that is made now. The service compares it with its own dates: one of the device, whose clock may be
 *  fast, would hide what the service has newer. */
export function copyDate(key: string, { serviceClock, user }: Pick<ShellServices, 'serviceClock' | 'user'>): Date {
  const latest = readDate(user.dates[key]);
  const now = serviceClock.now(latest ?? undefined);
  return latest && latest > now ? latest : now;
}
