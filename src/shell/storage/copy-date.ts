import { readDate } from '../../localization';
import type { ShellServices } from '../services';

/** Returns the date to store with a collection that is about to be read: the time of the latest change that the service
 *  has reported. The time of the read would be too late: a change that was made just before the read may reach the
 *  service only after it. The copy would then lack that change, and still count as up to date. */
export const copyDate = (key: string, { user }: Pick<ShellServices, 'user'>): Date =>
  readDate(user.dates[key]) ?? new Date(0);
