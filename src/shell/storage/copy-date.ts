import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** Returns the date to store with a collection that is about to be read: the date of the latest change that the service
 *  has reported. The time of the read would be wrong. A change is dated by the device that makes it, and may reach the
 *  service later. So the copy could lack a change with an earlier date, and still count as up to date. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
