import type { ShellServices } from '../services';
import { readDate } from './stored-date';

/** The date of a copy that is made now. The service compares it with its own dates: one of the device, whose clock may be
 *  fast, would hide what the service has newer. */
export function copyDate(key: string, { serviceClock, user }: Pick<ShellServices, 'serviceClock' | 'user'>): Date {
  const latest = readDate(user.dates[key]);
  // Where nothing tells the service's time, the copy is as old as can be, and every change is newer.
  const now = serviceClock.now(latest ?? new Date(0));
  return latest && latest > now ? latest : now;
}
